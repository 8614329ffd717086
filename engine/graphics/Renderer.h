// Draws coloured and textured shapes, in the order of the calls. Shapes that follow each other and have their
// textures on one page (see TexturePage.h) go to the graphics card in one draw call.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class Texture;
class TexturePage;
struct SDL_Renderer;

enum class Blend { Normal, Additive };

class Renderer {
 public:
  struct Stats {
    int quads = 0;  // shapes that reached the target
    int calls = 0;  // draw calls they took
  };

  explicit Renderer(SDL_Renderer* device);  // becomes the current one
  ~Renderer();                              // its textures go with it, and so do the caches of them
  static Renderer* current();               // null without a window: textures then know their size only
  static int generation();                  // changes when a renderer comes or goes

  // A frame of the window: `points` fills the window's middle, `pixelsPerPoint` is its scale.
  void begin(const Size& points, float pixelsPerPoint);
  void end();  // sends what is queued
  // While blind, nothing is drawn to the window, which saves time in runs without a viewer. Render targets
  // are still drawn into.
  void setBlind(bool blind);
  void flush();  // sends what is queued now

  // The picture `source` (pixels of the texture, from its upper left; a negative width mirrors it) in `box`
  // of `world`. The colour's alpha is the opacity. Shapes outside the target or the clip cost next to
  // nothing.
  void picture(Texture* texture, const Rect& source, const Rect& box, const Transform& world,
               const ColorA& tint, Blend blend = Blend::Normal);
  void rect(const Rect& box, const Transform& world, const ColorA& color, Blend blend = Blend::Normal);
  // Width and size in points of the drawing node's own coordinates.
  void line(const Point& from, const Point& to, float width, const Transform& world, const ColorA& color);
  void dot(const Point& center, float size, const Transform& world, const ColorA& color);
  void outline(const std::vector<Point>& corners, float width, const Transform& world, const ColorA& color);

  // Clips to a box of `world`, cut with the clip around it; every push needs its pop. The box around a turned
  // rectangle counts.
  void pushClip(const Rect& box, const Transform& world);
  void popClip();
  // The clip in force (world points), or the whole target.
  const Rect& getClip() const;
  // False when nothing in this box of `world` can be seen.
  bool isSeen(const Rect& box, const Transform& world) const;

  // One pixel of what has been drawn into the current target so far, at a point cut to whole numbers.
  ColorA readPixel(const Point& point);

  float getPixelsPerPoint() const;
  // The nearest point on a corner of the target's pixels: what is placed there is not smeared.
  Point snap(const Point& point) const;

  // Draws nothing until endProbe, which tells whether anything drawn meanwhile covers the point.
  void beginProbe(const Point& point);
  bool endProbe();

  const Stats& getStats() const { return stats_; }
  // Of all textures, with the free room on the shared page.
  size_t getTextureBytes() const { return held_; }
  SDL_Renderer* getDevice() const { return device_; }

 private:
  friend class RenderTarget;
  friend class TexturePage;
  struct Corner;
  struct State;
  // Drawing goes into the texture until popTarget.
  void pushTarget(Texture* texture, const Size& points, float pixelsPerPoint);
  void popTarget();
  void shape(Texture* texture, const Corner* corners, int count, const ColorA& color, Blend blend);
  void polygon(const Point* points, int count, const Transform& world, const ColorA& color, Blend blend);
  void turnTo(TexturePage* page);
  void gatherTextures();
  void forget(TexturePage* page);
  void countFreed(size_t bytes);

  SDL_Renderer* device_;
  Stats stats_;
  size_t held_ = 0, freed_ = 0;  // bytes of textures
  std::unique_ptr<State> state_;
};
