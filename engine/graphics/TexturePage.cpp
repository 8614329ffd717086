#include "engine/graphics/TexturePage.h"

#include <SDL.h>
#include <SDL_opengl.h>

#include <algorithm>
#include <array>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/graphics/FreePlaces.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

namespace {
constexpr int kMostSide = 4096;
constexpr int kSharedWidth = 4096, kSharedHeight = 6144;  // room for all sheets of farm and restaurant

class Drawing {
 public:
  explicit Drawing(SDL_Texture* page) : before_(SDL_GetRenderTarget(renderer)) {
    SDL_SetRenderTarget(renderer, page);
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
  }
  ~Drawing() { SDL_SetRenderTarget(renderer, before_); }
  SDL_Renderer* const renderer = Renderer::current()->getDevice();

 private:
  SDL_Texture* before_;
};

// Copies a picture, and repeats its outermost pixels around it. So the edge of a scaled picture does not
// blend with the neighbour on the page.
void copy(SDL_Renderer* renderer, SDL_Texture* from, const SDL_Rect& source, int left, int top) {
  struct Part {
    int from, to, length;
  };
  const auto partsOf = [](int start, int length, int to) {
    return std::array<Part, 3>{
        {{start, to - 1, 1}, {start, to, length}, {start + length - 1, to + length, 1}}};
  };
  for (const Part& y : partsOf(source.y, source.h, top)) {
    for (const Part& x : partsOf(source.x, source.w, left)) {
      const SDL_Rect in{x.from, y.from, x.length, y.length}, out{x.to, y.to, x.length, y.length};
      SDL_RenderCopy(renderer, from, &in, &out);
    }
  }
}
}  // namespace

TexturePage::~TexturePage() {
  SDL_Texture* device = getDevice();
  if (!device) return;
  Renderer::current()->forget(this);
  if (target_) leaveFrameBuffer();
  SDL_DestroyTexture(device);
  Renderer::current()->countFreed(getByteCount());
}

bool TexturePage::init(int pixelWidth, int pixelHeight, int access) {
  width = pixelWidth;
  height = pixelHeight;
  pixel = {1 / static_cast<float>(width), 1 / static_cast<float>(height)};
  target_ = access == SDL_TEXTUREACCESS_TARGET;
  device_ =
      SDL_CreateTexture(Renderer::current()->getDevice(), SDL_PIXELFORMAT_RGBA32, access, width, height);
  window_ = Renderer::generation();
  if (!device_) {
    logLine("No texture of %d x %d pixels: %s", width, height, SDL_GetError());
    return false;
  }
  Renderer::current()->held_ += getByteCount();
  SDL_SetTextureScaleMode(device_, SDL_ScaleModeLinear);
  return true;
}

TexturePage* TexturePage::createShared() {
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(Renderer::current()->getDevice(), &info);
  const int height = info.max_texture_height < kSharedHeight ? kMostSide : kSharedHeight;
  TexturePage* page = make<TexturePage>(kSharedWidth, height, SDL_TEXTUREACCESS_TARGET);
  if (!page) return nullptr;
  page->shared_ = true;
  const Drawing drawing(page->device_);
  SDL_SetRenderDrawColor(drawing.renderer, 0, 0, 0, 0);
  SDL_RenderClear(drawing.renderer);
  SDL_SetRenderDrawColor(drawing.renderer, 255, 255, 255, 255);
  const SDL_Rect white{0, 0, kWhite, kWhite};
  SDL_RenderFillRect(drawing.renderer, &white);
  return page;
}

SDL_Texture* TexturePage::getDevice() const { return window_ == Renderer::generation() ? device_ : nullptr; }

bool TexturePage::isSharable() const { return !target_ && width < kMostSide && height < kMostSide; }

// SDL keeps a frame buffer for every size of render target, and a frame buffer keeps the memory of its last
// texture. So the texture is detached from the frame buffer.
void TexturePage::leaveFrameBuffer() {
  SDL_Renderer* renderer = Renderer::current()->getDevice();
  static const auto attach =
      reinterpret_cast<PFNGLFRAMEBUFFERTEXTURE2DEXTPROC>(SDL_GL_GetProcAddress("glFramebufferTexture2DEXT"));
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(renderer, &info);
  if (!attach || std::string_view(info.name) != "opengl") return;
  SDL_Texture* before = SDL_GetRenderTarget(renderer);
  if (SDL_SetRenderTarget(renderer, device_) == 0) {
    attach(GL_FRAMEBUFFER_EXT, GL_COLOR_ATTACHMENT0_EXT, GL_TEXTURE_2D, 0, 0);
  }
  SDL_SetRenderTarget(renderer, before == device_ ? nullptr : before);
}

bool TexturePage::gather(const std::vector<Texture*>& newcomers, unsigned frame) {
  std::vector<Place> places = findPlaces(newcomers);
  const bool hadRoom = places.size() == newcomers.size();
  if (!hadRoom) {
    std::vector<Texture*> undrawn = textures;
    std::erase_if(undrawn, [=](const Texture* texture) { return texture->drawnFrame_ == frame; });
    sendAway(undrawn);
    places = findPlaces(newcomers);
  }
  if (places.size() < newcomers.size()) {
    // The free room may be in small pieces. Placing all textures anew can join these pieces.
    const std::vector<Texture*> before = textures;
    std::vector<Texture*> all = before;
    all.insert(all.end(), newcomers.begin(), newcomers.end());
    textures.clear();
    const std::vector<Place> anew = findPlaces(all);
    textures = before;
    if (anew.size() == all.size() && sendAway(before)) places = anew;
  }
  for (const Place& place : places) take(place);
  return hadRoom;
}

// The result leaves out the newcomers for which this page has no room.
std::vector<TexturePage::Place> TexturePage::findPlaces(std::vector<Texture*> newcomers) const {
  FreePlaces room(width, height);
  room.take({0, 0, kWhite, kWhite});
  for (const Texture* texture : textures)
    room.take({texture->left_ - 1, texture->top_ - 1, texture->width_ + 2, texture->height_ + 2});
  std::stable_sort(newcomers.begin(), newcomers.end(),
                   [](const Texture* a, const Texture* b) { return a->height_ > b->height_; });
  std::vector<Place> places;
  for (Texture* texture : newcomers) {
    if (const auto box = room.take(texture->width_ + 2, texture->height_ + 2))
      places.push_back({texture, box->left + 1, box->top + 1});
  }
  return places;
}

void TexturePage::take(const Place& place) {
  const Drawing drawing(device_);
  SDL_Texture* before = place.texture->getDevice();
  SDL_SetTextureBlendMode(before, SDL_BLENDMODE_NONE);
  copy(drawing.renderer, before, place.texture->getPlaceOnPage(), place.left, place.top);
  place.texture->moveTo(this, place.left, place.top);
}

// Moves textures to pages of their own.
bool TexturePage::sendAway(const std::vector<Texture*>& leaving) {
  const Drawing drawing(device_);
  constexpr int kRows = 128;  // rows copied at a time, to save memory
  for (Texture* texture : leaving) {
    const SDL_Rect place = texture->getPlaceOnPage();
    if (!texture->createPage(SDL_TEXTUREACCESS_STATIC)) return false;
    std::vector<uint8_t> pixels(static_cast<size_t>(place.w) * kRows * 4);
    for (int row = 0; row < place.h; row += kRows) {
      const int rows = std::min(kRows, place.h - row);
      const SDL_Rect from{place.x, place.y + row, place.w, rows}, to{0, row, place.w, rows};
      SDL_RenderReadPixels(drawing.renderer, &from, SDL_PIXELFORMAT_RGBA32, pixels.data(), place.w * 4);
      SDL_UpdateTexture(texture->getDevice(), &to, pixels.data(), place.w * 4);
    }
  }
  return true;
}
