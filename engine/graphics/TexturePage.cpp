#include "engine/graphics/TexturePage.h"

#include <SDL.h>

#include <algorithm>
#include <array>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

namespace {
constexpr int kWidth = 4096, kMaxHeight = 8192;  // of a shared page
constexpr int kMaxSide = 2048;                   // of a texture on it
constexpr int kWhite = 3;

struct Place {
  Texture* texture;
  int left, top;
};

// In rows, tall ones first; each has a pixel to spare around it. Returns the height they take.
int layOut(std::vector<Place>& places) {
  std::stable_sort(places.begin(), places.end(), [](const Place& a, const Place& b) {
    return a.texture->getPixelHeight() > b.texture->getPixelHeight();
  });
  int x = kWhite, y = 0, bottom = kWhite;
  for (Place& place : places) {
    const int width = place.texture->getPixelWidth() + 2, height = place.texture->getPixelHeight() + 2;
    if (x + width > kWidth) {
      x = 0;
      y = bottom;
    }
    place.left = x + 1;
    place.top = y + 1;
    x += width;
    bottom = std::max(bottom, y + height);
  }
  return bottom;
}

// The outermost pixels are repeated, so that the edge of a scaled picture blends with itself and not with its
// neighbour.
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
  SDL_DestroyTexture(device);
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
  SDL_SetTextureScaleMode(device_, SDL_ScaleModeLinear);
  return true;
}

SDL_Texture* TexturePage::getDevice() const { return window_ == Renderer::generation() ? device_ : nullptr; }

bool TexturePage::isSharable() const {
  return shared_ || (!target_ && width <= kMaxSide && height <= kMaxSide);
}

bool TexturePage::share(std::vector<Texture*> textures) {
  SDL_Renderer* renderer = Renderer::current()->getDevice();
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(renderer, &info);
  const int maxHeight = std::min(info.max_texture_height, kMaxHeight);
  if (info.max_texture_width < kWidth) return false;

  const size_t wanted = textures.size();
  std::vector<Place> places;
  int height = 0;
  for (;; textures.resize(textures.size() * 3 / 4)) {
    places.clear();
    for (Texture* texture : textures) places.push_back({texture, 0, 0});
    height = layOut(places);
    if (height <= maxHeight) break;
  }
  TexturePage* page = make<TexturePage>(kWidth, height, SDL_TEXTUREACCESS_TARGET);
  if (!page) return false;
  page->shared_ = true;

  SDL_Texture* before = SDL_GetRenderTarget(renderer);
  SDL_SetRenderTarget(renderer, page->device_);
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
  SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
  SDL_RenderClear(renderer);
  SDL_SetRenderDrawColor(renderer, 255, 255, 255, 255);
  const SDL_Rect white{0, 0, kWhite, kWhite};
  SDL_RenderFillRect(renderer, &white);
  for (const Place& place : places) {
    SDL_Texture* device = place.texture->getDevice();
    SDL_SetTextureBlendMode(device, SDL_BLENDMODE_NONE);
    copy(renderer, device, place.texture->getPlaceOnPage(), place.left, place.top);
    place.texture->moveTo(page, place.left, place.top);
  }
  SDL_SetRenderTarget(renderer, before);
  return places.size() == wanted;
}
