#include "engine/graphics/Renderer.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "engine/graphics/SpriteFrame.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/TexturePage.h"

// A corner of a shape: its place in points, and in pixels of the texture.
struct Renderer::Corner {
  float x, y, u, v;
};

struct Renderer::State {
  // The window, or the texture given to pushTarget.
  struct Target {
    Ptr<Texture> texture;
    float height = 0;  // points
    float scale = 1;   // pixels per point
    float left = 0, top = 0;
    std::vector<Rect> clips{Rect()};
  };
  std::vector<Target> targets{Target()};
  Target* target = &targets.front();

  // Consecutive shapes with the same texture, or without a texture.
  struct Run {
    Ptr<Texture> texture;
    size_t end;  // index in `vertices`
  };
  std::vector<Run> runs;
  std::vector<SDL_Vertex> vertices;
  // How many of the vertices have got their final texture coordinates from flush, and how many are drawn.
  size_t placed = 0, drawn = 0;
  std::vector<int> indices;     // for SDL_RenderGeometry: every four vertices are two triangles
  TexturePage* page = nullptr;  // page of the next draw call; null: for shapes without a picture

  // A shared page has a white spot, so that shapes without a picture need no draw call of their own.
  static TexturePage* pageOf(const Run& run, TexturePage* before) {
    if (run.texture) return run.texture->page_;
    return before && before->isShared() ? before : nullptr;
  }

  unsigned frame = 0;
  Ptr<TexturePage> shared;
  unsigned gathered = 0;  // the frame in which gatherTextures last looked for textures to move
  bool crowded = false;   // the shared page was short of room in the frame `gathered`

  bool blind = false;
  bool probing = false;
  bool covered = false;
  Point probe;
};

namespace {
Renderer* currentRenderer = nullptr;
int renderers = 0;
constexpr size_t kMaxBatch = 1 << 17;
constexpr int kMaxCorners = 16;

// A frame with more draw calls moves textures to the shared page, but only those that it draws in at least
// kManyTurns of these calls. The others would take longer to move than they save.
constexpr int kManyCalls = 100;
constexpr int kManyTurns = 7;
constexpr unsigned kGatherEvery = 10;  // frames between two tries when the page is short of room

struct Bounds {
  float minX, minY, maxX, maxY;
};

template <class Corner>
Bounds boundsOf(const Corner* corners, int count) {
  Bounds bounds{corners[0].x, corners[0].y, corners[0].x, corners[0].y};
  for (int i = 1; i < count; ++i) {
    bounds.minX = std::min(bounds.minX, corners[i].x);
    bounds.maxX = std::max(bounds.maxX, corners[i].x);
    bounds.minY = std::min(bounds.minY, corners[i].y);
    bounds.maxY = std::max(bounds.maxY, corners[i].y);
  }
  return bounds;
}

// Cuts a convex shape at one edge of a clip: keeps the part where `distance` is at least 0.
template <class Corner, class Distance>
int cut(const Corner* in, int count, Corner* out, Distance distance) {
  int kept = 0;
  for (int i = 0; i < count; ++i) {
    const Corner& from = in[i];
    const Corner& to = in[(i + 1) % count];
    float before = distance(from), after = distance(to);
    if (before >= 0) out[kept++] = from;
    if ((before >= 0) == (after >= 0)) continue;
    float t = before / (before - after);
    out[kept++] = {from.x + (to.x - from.x) * t, from.y + (to.y - from.y) * t, from.u + (to.u - from.u) * t,
                   from.v + (to.v - from.v) * t};
  }
  return kept;
}

template <class Corner>
int cutToClip(Corner* corners, int count, const Rect& clip) {
  Corner other[kMaxCorners + 8];
  count = cut(corners, count, other, [&](const Corner& c) { return c.x - clip.minX(); });
  count = cut(other, count, corners, [&](const Corner& c) { return clip.maxX() - c.x; });
  count = cut(corners, count, other, [&](const Corner& c) { return c.y - clip.minY(); });
  return cut(other, count, corners, [&](const Corner& c) { return clip.maxY() - c.y; });
}

// If the shape covers the point, `place` becomes the point's place in the texture.
template <class Corner>
bool covers(const Corner* corners, int count, const Point& at, Point& place) {
  for (int i = 1; i + 1 < count; ++i) {
    const Corner &a = corners[0], &b = corners[i], &c = corners[i + 1];
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (area == 0) continue;
    float s = ((at.x - a.x) * (c.y - a.y) - (c.x - a.x) * (at.y - a.y)) / area;
    float t = ((b.x - a.x) * (at.y - a.y) - (at.x - a.x) * (b.y - a.y)) / area;
    if (s < 0 || t < 0 || s + t > 1) continue;
    place = {a.u + (b.u - a.u) * s + (c.u - a.u) * t, a.v + (b.v - a.v) * s + (c.v - a.v) * t};
    return true;
  }
  return false;
}

// Colours are multiplied by alpha beforehand, so that scaled pictures have no dark seams.
SDL_BlendMode premultiplied() {
  static const SDL_BlendMode mode = SDL_ComposeCustomBlendMode(
      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
      SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
  return mode;
}

// Blend::Additive uses the blend mode of Blend::Normal, with an alpha of 0.
SDL_Color blended(const ColorA& color, Blend blend) {
  if (color.a == 255 && blend == Blend::Normal) return {color.r, color.g, color.b, 255};
  auto times = [&](int channel) { return static_cast<Uint8>((channel * color.a + 127) / 255); };
  return {times(color.r), times(color.g), times(color.b), blend == Blend::Normal ? color.a : Uint8(0)};
}
}  // namespace

// Without a graphics card, the driver takes and frees megabytes for each draw call. Giving that memory back
// to the system each time would take thirty times as long as the drawing.
static void keepFreedMemory() {
#ifdef __GLIBC__
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_MMAP_THRESHOLD, 2 << 20);
#endif
}

void Renderer::countFreed(size_t bytes) {
  constexpr size_t kMostKept = 64 << 20;
  held_ -= bytes;
  freed_ += bytes;
  if (freed_ < kMostKept) return;
  freed_ = 0;
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

Renderer::Renderer(SDL_Renderer* device) : device_(device), state_(std::make_unique<State>()) {
  currentRenderer = this;
  ++renderers;
  keepFreedMemory();
}

Renderer::~Renderer() {
  if (currentRenderer != this) return;
  SpriteFrameCache::instance().clear();
  TextureCache::instance().clear();
  currentRenderer = nullptr;
  ++renderers;
}

Renderer* Renderer::current() { return currentRenderer; }

int Renderer::generation() { return renderers; }

void Renderer::begin(const Size& points, float pixelsPerPoint) {
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(device_, &width, &height);
  stats_ = {};
  ++state_->frame;
  State::Target& target = state_->targets.front();
  target.height = points.height;
  target.scale = pixelsPerPoint;
  target.left = (static_cast<float>(width) - points.width * pixelsPerPoint) / 2;
  target.top = (static_cast<float>(height) - points.height * pixelsPerPoint) / 2;
  const Size window{static_cast<float>(width) / pixelsPerPoint, static_cast<float>(height) / pixelsPerPoint};
  target.clips = {
      {(points.width - window.width) / 2, (points.height - window.height) / 2, window.width, window.height}};
  if (state_->blind) return;
  SDL_SetRenderDrawColor(device_, 0, 0, 0, 255);
  SDL_RenderClear(device_);
}

void Renderer::setBlind(bool blind) { state_->blind = blind; }

void Renderer::end() {
  if (!state_->blind) gatherTextures();
  flush();
}

// When the frame would take many draw calls, moves the textures that are drawn in many turns to the shared
// page. There they need only one draw call.
void Renderer::gatherTextures() {
  std::vector<TexturePage*> turns{state_->page};  // the pages of all draw calls
  for (const State::Run& run : state_->runs) {
    if (TexturePage* page = State::pageOf(run, turns.back()); page != turns.back()) turns.push_back(page);
  }
  if (turns.size() <= kManyCalls) return;
  if (state_->crowded && state_->frame - state_->gathered < kGatherEvery) return;
  state_->gathered = state_->frame;
  state_->crowded = false;
  std::map<TexturePage*, int> count;
  std::vector<Texture*> textures;
  for (TexturePage* page : turns) {
    if (page && page->isSharable() && ++count[page] == kManyTurns) textures.push_back(page->textures.front());
  }
  if (textures.empty()) return;
  if (!state_->shared) state_->shared = TexturePage::createShared();
  state_->crowded = !state_->shared || !state_->shared->gather(textures, state_->frame);
}

// Draws the vertices from `drawn` to `placed`, with the current texture page. The next draw call will use
// `page`.
void Renderer::turnTo(TexturePage* page) {
  State& state = *state_;
  const size_t shapes = (state.placed - state.drawn) / 4;
  for (size_t i = state.indices.size() / 6; i < shapes; ++i) {
    for (int corner : {0, 1, 2, 0, 2, 3}) state.indices.push_back(static_cast<int>(i) * 4 + corner);
  }
  SDL_Texture* texture = state.page ? state.page->getDevice() : nullptr;
  if (shapes > 0 && (texture || !state.page)) {
    if (texture) SDL_SetTextureBlendMode(texture, premultiplied());
    if (!texture) SDL_SetRenderDrawBlendMode(device_, premultiplied());
    SDL_RenderGeometry(device_, texture, &state.vertices[state.drawn], static_cast<int>(shapes * 4),
                       state.indices.data(), static_cast<int>(shapes * 6));
    ++stats_.calls;
  }
  state.drawn = state.placed;
  state.page = page;
}

void Renderer::flush() {
  State& state = *state_;
  if (state.blind && state.targets.size() == 1) state.runs.clear();
  for (const State::Run& run : state.runs) {
    if (TexturePage* page = State::pageOf(run, state.page); page != state.page) turnTo(page);
    const SDL_Rect place = run.texture ? run.texture->getPlaceOnPage() : SDL_Rect{};
    const Point pixel = state.page ? state.page->pixel : Point();
    for (; state.placed < run.end; ++state.placed) {
      // Until now `at` is in pixels of the texture. It becomes a fraction of the texture page.
      SDL_FPoint& at = state.vertices[state.placed].tex_coord;
      at = {(static_cast<float>(place.x) + at.x) * pixel.x, (static_cast<float>(place.y) + at.y) * pixel.y};
    }
  }
  turnTo(state.page);
  state.runs.clear();
  state.vertices.clear();
  state.placed = state.drawn = 0;
}

void Renderer::forget(TexturePage* page) {
  if (state_->page == page) state_->page = nullptr;
}

void Renderer::shape(Texture* texture, const Corner* corners, int count, const ColorA& color, Blend blend) {
  State& state = *state_;
  const State::Target& target = *state.target;
  const Rect& clip = target.clips.back();
  Bounds bounds = boundsOf(corners, count);
  bool seen = bounds.minX < clip.maxX() && bounds.maxX > clip.minX() && bounds.minY < clip.maxY() &&
              bounds.maxY > clip.minY();
  if (!seen || color.a == 0) return;

  if (state.probing) {
    Point place;
    if (state.covered || !clip.contains(state.probe) || !covers(corners, count, state.probe, place)) return;
    state.covered = !texture || texture->isSolid(static_cast<int>(place.x), static_cast<int>(place.y));
    return;
  }

  Corner cutCorners[kMaxCorners + 8];
  bool whole = bounds.minX >= clip.minX() && bounds.maxX <= clip.maxX() && bounds.minY >= clip.minY() &&
               bounds.maxY <= clip.maxY();
  if (!whole) {
    std::copy_n(corners, count, cutCorners);
    count = cutToClip(cutCorners, count, clip);
    corners = cutCorners;
    if (count < 3) return;
  }

  if (state.vertices.size() >= kMaxBatch) flush();
  if (state.runs.empty() || state.runs.back().texture != texture) state.runs.push_back({texture, 0});
  ++stats_.quads;
  const SDL_Color tint = blended(color, blend);
  if (texture) texture->drawnFrame_ = state.frame;
  const auto vertexOf = [&](const Corner& corner) {
    return SDL_Vertex{
        {target.left + corner.x * target.scale, target.top + (target.height - corner.y) * target.scale},
        tint,
        texture ? SDL_FPoint{std::clamp(corner.u, 0.f, static_cast<float>(texture->width_)),
                             std::clamp(corner.v, 0.f, static_cast<float>(texture->height_))}
                : SDL_FPoint{TexturePage::kWhiteSpot, TexturePage::kWhiteSpot}};
  };
  // More than four corners become a fan of four-cornered shapes; the last one may be a triangle.
  for (int i = 1; i + 1 < count; i += 2) {
    const SDL_Vertex shape[] = {vertexOf(corners[0]), vertexOf(corners[i]), vertexOf(corners[i + 1]),
                                vertexOf(corners[std::min(i + 2, count - 1)])};
    state.vertices.insert(state.vertices.end(), std::begin(shape), std::end(shape));
  }
  state.runs.back().end = state.vertices.size();
}

void Renderer::picture(Texture* texture, const Rect& source, const Rect& box, const Transform& world,
                       const ColorA& tint, Blend blend) {
  if (!texture) return;
  float left = source.minX(), right = source.maxX(), top = source.minY(), bottom = source.maxY();
  Point origin = world.apply(box.origin);
  Point across{world.a * box.size.width, world.b * box.size.width};
  Point up{world.c * box.size.height, world.d * box.size.height};
  Corner corners[4] = {{origin.x, origin.y, left, bottom},
                       {origin.x + across.x, origin.y + across.y, right, bottom},
                       {origin.x + across.x + up.x, origin.y + across.y + up.y, right, top},
                       {origin.x + up.x, origin.y + up.y, left, top}};
  shape(texture, corners, 4, tint, blend);
}

void Renderer::polygon(const Point* points, int count, const Transform& world, const ColorA& color,
                       Blend blend) {
  Corner corners[kMaxCorners];
  for (int i = 0; i < count; ++i) {
    Point at = world.apply(points[i]);
    corners[i] = {at.x, at.y, 0, 0};
  }
  shape(nullptr, corners, count, color, blend);
}

void Renderer::rect(const Rect& box, const Transform& world, const ColorA& color, Blend blend) {
  Point corners[4] = {
      box.origin, {box.maxX(), box.minY()}, {box.maxX(), box.maxY()}, {box.minX(), box.maxY()}};
  polygon(corners, 4, world, color, blend);
}

void Renderer::line(const Point& from, const Point& to, float width, const Transform& world,
                    const ColorA& color) {
  float length = from.distance(to);
  if (length <= 0) return;
  Point along = (to - from) * (1 / length);
  Transform turned{along.x, along.y, -along.y, along.x, from.x, from.y};
  rect({0, -width / 2, length, width}, world * turned, color);
}

void Renderer::dot(const Point& center, float size, const Transform& world, const ColorA& color) {
  Point corners[kMaxCorners];
  for (int i = 0; i < kMaxCorners; ++i) {
    float angle = 2 * static_cast<float>(M_PI) * static_cast<float>(i) / kMaxCorners;
    corners[i] = center + Point{std::cos(angle), std::sin(angle)} * (size / 2);
  }
  polygon(corners, kMaxCorners, world, color, Blend::Normal);
}

void Renderer::outline(const std::vector<Point>& corners, float width, const Transform& world,
                       const ColorA& color) {
  size_t count = corners.size();
  if (count < 2) return;
  auto direction = [&](size_t i) {
    Point way = corners[(i + 1) % count] - corners[i % count];
    float length = std::hypot(way.x, way.y);
    return length > 0 ? way * (1 / length) : Point{1, 0};
  };
  // Neighbouring sides meet at a slant, like those of a picture frame, so that they do not overlap.
  std::vector<Point> reach(count);
  for (size_t i = 0; i < count; ++i) {
    Point before = direction(i + count - 1), after = direction(i);
    Point normal{-before.y - after.y, before.x + after.x};
    float square = normal.x * normal.x + normal.y * normal.y;
    reach[i] = normal * (width / std::max(square, 0.25f));
  }
  for (size_t i = 0; i < count; ++i) {
    size_t next = (i + 1) % count;
    Point ends[4] = {corners[i] - reach[i], corners[next] - reach[next], corners[next] + reach[next],
                     corners[i] + reach[i]};
    polygon(ends, 4, world, color, Blend::Normal);
  }
}

void Renderer::pushClip(const Rect& box, const Transform& world) {
  std::vector<Rect>& clips = state_->target->clips;
  clips.push_back(clips.back().intersection(world.apply(box)));
}

void Renderer::popClip() {
  std::vector<Rect>& clips = state_->target->clips;
  if (clips.size() > 1) clips.pop_back();
}

const Rect& Renderer::getClip() const { return state_->target->clips.back(); }

bool Renderer::isSeen(const Rect& box, const Transform& world) const {
  Rect placed = world.apply(box);
  const Rect& clip = getClip();
  return placed.minX() < clip.maxX() && placed.maxX() > clip.minX() && placed.minY() < clip.maxY() &&
         placed.maxY() > clip.minY();
}

float Renderer::getPixelsPerPoint() const { return state_->target->scale; }

Point Renderer::snap(const Point& point) const {
  const State::Target& target = *state_->target;
  float x = std::round(target.left + point.x * target.scale);
  float y = std::round(target.top + (target.height - point.y) * target.scale);
  return {(x - target.left) / target.scale, target.height - (y - target.top) / target.scale};
}

ColorA Renderer::readPixel(const Point& point) {
  flush();
  const State::Target& target = *state_->target;
  auto pixel = [&](float start, float place) {
    return static_cast<int>(std::floor(start + (std::floor(place) + 0.5f) * target.scale));
  };
  SDL_Rect area{pixel(target.left, point.x), pixel(target.top, target.height - std::floor(point.y) - 1), 1,
                1};
  std::array<uint8_t, 4> bytes{};
  SDL_RenderReadPixels(device_, &area, SDL_PIXELFORMAT_RGBA32, bytes.data(), 4);
  return {bytes[0], bytes[1], bytes[2], bytes[3]};
}

void Renderer::beginProbe(const Point& point) {
  state_->probing = true;
  state_->covered = false;
  state_->probe = point;
  state_->target->clips.push_back(Rect(point.x - 1, point.y - 1, 2, 2));
}

bool Renderer::endProbe() {
  popClip();
  state_->probing = false;
  return state_->covered;
}

void Renderer::pushTarget(Texture* texture, const Size& points, float pixelsPerPoint) {
  flush();
  SDL_SetRenderTarget(device_, texture->getDevice());
  State::Target target;
  target.texture = texture;
  target.height = points.height;
  target.scale = pixelsPerPoint;
  target.clips = {Rect(0, 0, points.width, points.height)};
  state_->targets.push_back(std::move(target));
  state_->target = &state_->targets.back();
}

void Renderer::popTarget() {
  if (state_->targets.size() < 2) return;
  flush();
  state_->targets.pop_back();
  state_->target = &state_->targets.back();
  Texture* texture = state_->target->texture;
  SDL_SetRenderTarget(device_, texture ? texture->getDevice() : nullptr);
}
