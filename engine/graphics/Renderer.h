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
    int quads = 0;  // shapes at least partly inside the clip
    int calls = 0;  // draw calls for these shapes
  };

  explicit Renderer(SDL_Renderer* device);  // becomes the current renderer
  ~Renderer();                              // also empties the caches of textures and sprite frames
  static Renderer* current();               // null without a window
  static int generation();                  // changes when a renderer is made or destroyed

  // Begins a frame. The scene's area has the size `points` and lies in the middle of the window.
  void begin(const Size& points, float pixelsPerPoint);
  void end();
  // While blind, draws only into render targets and not to the window. This saves time when nobody looks.
  void setBlind(bool blind);
  void flush();  // sends the queued shapes to the graphics card

  // Draws the part `source` of a texture (pixels from its upper left; a negative width mirrors it) into
  // `box`. `world` moves, turns and scales the box. The alpha of `tint` is the opacity.
  void picture(Texture* texture, const Rect& source, const Rect& box, const Transform& world,
               const ColorA& tint, Blend blend = Blend::Normal);
  void rect(const Rect& box, const Transform& world, const ColorA& color, Blend blend = Blend::Normal);
  // `world` also scales `width` and `size`.
  void line(const Point& from, const Point& to, float width, const Transform& world, const ColorA& color);
  void dot(const Point& center, float size, const Transform& world, const ColorA& color);
  void outline(const std::vector<Point>& corners, float width, const Transform& world, const ColorA& color);

  // Until popClip, draws only inside this box and inside the clip already in force. A rotated box clips to
  // the upright rectangle around it.
  void pushClip(const Rect& box, const Transform& world);
  void popClip();
  // The area in which shapes are drawn now, in world points.
  const Rect& getClip() const;
  // Whether the box overlaps the area of getClip.
  bool isSeen(const Rect& box, const Transform& world) const;

  // Returns the colour at the point, whose coordinates are rounded down.
  ColorA readPixel(const Point& point);

  float getPixelsPerPoint() const;
  // Returns the pixel corner that is nearest to the point. Pictures placed there stay sharp.
  Point snap(const Point& point) const;

  // Until endProbe, shapes are only tested and not drawn. endProbe returns whether one of them would be
  // visible at the point.
  void beginProbe(const Point& point);
  bool endProbe();

  const Stats& getStats() const { return stats_; }
  // Includes the free room on the shared page.
  size_t getTextureBytes() const { return held_; }
  SDL_Renderer* getDevice() const { return device_; }

 private:
  friend class RenderTarget;
  friend class TexturePage;
  struct Corner;
  struct State;
  // Until popTarget, shapes are drawn into the texture.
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
