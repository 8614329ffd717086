// Draws coloured and textured shapes, in the order of the calls.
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
    int quads = 0;  // shapes drawn since `begin`
    int calls = 0;  // draw calls for these shapes
  };

  explicit Renderer(SDL_Renderer* device);  // becomes the current renderer
  ~Renderer();
  static Renderer* current();  // null without a window
  static int generation();     // changes when a renderer is made or destroyed

  // `points` is the size of the scene, which lies in the middle of the window.
  void begin(const Size& points, float pixelsPerPoint);
  void end();
  // While blind, draws only into render targets and not to the window.
  void setBlind(bool blind);
  void flush();  // sends the queued shapes to the graphics card

  // `source` is a part of the texture, in pixels from the upper left; a negative width mirrors the picture.
  void picture(Texture* texture, const Rect& source, const Rect& box, const Transform& world,
               const ColorA& tint, Blend blend = Blend::Normal);
  void rect(const Rect& box, const Transform& world, const ColorA& color, Blend blend = Blend::Normal);
  void line(const Point& from, const Point& to, float width, const Transform& world, const ColorA& color);
  void dot(const Point& center, float size, const Transform& world, const ColorA& color);
  void outline(const std::vector<Point>& corners, float width, const Transform& world, const ColorA& color);

  // Until popClip, draws only inside this box. Clips can be nested.
  void pushClip(const Rect& box, const Transform& world);
  void popClip();
  const Rect& getClip() const;  // world points
  // Whether a part of the box is inside the clip.
  bool isSeen(const Rect& box, const Transform& world) const;

  ColorA readPixel(const Point& point);

  float getPixelsPerPoint() const;
  // Returns the nearest corner of a pixel. Pictures placed there stay sharp.
  Point snap(const Point& point) const;

  // Until endProbe, shapes are not drawn. endProbe returns whether one of them would be visible at the point.
  void beginProbe(const Point& point);
  bool endProbe();

  const Stats& getStats() const { return stats_; }
  size_t getTextureBytes() const { return held_; }
  SDL_Renderer* getDevice() const { return device_; }

 private:
  friend class RenderTarget;
  friend class TexturePage;
  struct Corner;
  struct State;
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
  size_t held_ = 0, freed_ = 0;  // bytes of textures: in memory now, and freed since the last malloc_trim
  std::unique_ptr<State> state_;
};
