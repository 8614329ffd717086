#include "engine/graphics/TexturePage.h"

#include <SDL.h>
#include <SDL_opengl.h>

#include <algorithm>
#include <array>
#include <map>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

namespace {
constexpr int kWidth = 4096, kMaxHeight = 8192;  // of a shared page
constexpr int kStep = 1024;                      // its height goes up by; what is spare takes newcomers
constexpr int kMaxSide = 2200;                   // of a texture on it; no sheet of the world is larger

struct Place {
  Texture* texture;
  int left, top;
};

// Finds places in rows, for tall textures first; each has a pixel to spare around it.
std::vector<Place> layOut(std::vector<Texture*> textures, TexturePage::Row& row) {
  std::stable_sort(textures.begin(), textures.end(), [](const Texture* a, const Texture* b) {
    return a->getPixelHeight() > b->getPixelHeight();
  });
  std::vector<Place> places;
  for (Texture* texture : textures) {
    const int width = texture->getPixelWidth() + 2, height = texture->getPixelHeight() + 2;
    if (row.end + width > kWidth) row = {0, row.bottom, row.bottom};
    places.push_back({texture, row.end + 1, row.top + 1});
    row.end += width;
    row.bottom = std::max(row.bottom, row.top + height);
  }
  return places;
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
  if (target_) leaveFrameBuffer();
  SDL_DestroyTexture(device);
  Renderer::current()->countFreed(4 * static_cast<size_t>(width) * static_cast<size_t>(height));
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

// The renderer keeps a frame buffer for every size it has drawn into, and the buffer would keep the memory of
// the last texture behind it for good.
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

bool TexturePage::share(std::vector<Texture*> textures) {
  // A page that still has room for the others stays.
  std::map<TexturePage*, int> pages;
  for (const Texture* texture : textures) pages[texture->page_] += texture->page_->shared_;
  const auto fullest = std::max_element(pages.begin(), pages.end(),
                                        [](const auto& a, const auto& b) { return a.second < b.second; });
  if (fullest->second > 0 && fullest->first->isWellUsed() && fullest->first->take(textures)) return true;

  SDL_RendererInfo info{};
  SDL_GetRendererInfo(Renderer::current()->getDevice(), &info);
  if (info.max_texture_width < kWidth) return false;
  const int maxHeight = std::min(info.max_texture_height, kMaxHeight);
  const size_t wanted = textures.size();
  Row row;
  while (layOut(textures, row = Row()), row.bottom > maxHeight) textures.resize(textures.size() * 3 / 4);
  TexturePage* page = make<TexturePage>(kWidth, std::min((row.bottom + kStep - 1) / kStep * kStep, maxHeight),
                                        SDL_TEXTUREACCESS_TARGET);
  if (!page) return false;
  page->shared_ = true;
  return page->take(textures) && textures.size() == wanted;
}

// At least half of what has been filled still shows something.
bool TexturePage::isWellUsed() const {
  int64_t used = 0;
  for (const Texture* texture : textures) used += int64_t{texture->width_} * texture->height_;
  return used * 2 >= int64_t{width} * row_.bottom;
}

bool TexturePage::take(std::vector<Texture*> newcomers) {
  std::erase_if(newcomers, [this](const Texture* texture) { return texture->page_ == this; });
  Row row = row_;
  const std::vector<Place> places = layOut(std::move(newcomers), row);
  if (row.bottom > height) return false;

  SDL_Renderer* renderer = Renderer::current()->getDevice();
  SDL_Texture* before = SDL_GetRenderTarget(renderer);
  SDL_SetRenderTarget(renderer, device_);
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
  if (textures.empty()) {
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    SDL_SetRenderDrawColor(renderer, 255, 255, 255, 255);
    const SDL_Rect white{0, 0, kWhite, kWhite};
    SDL_RenderFillRect(renderer, &white);
  }
  for (const Place& place : places) {
    SDL_Texture* device = place.texture->getDevice();
    SDL_SetTextureBlendMode(device, SDL_BLENDMODE_NONE);
    copy(renderer, device, place.texture->getPlaceOnPage(), place.left, place.top);
    place.texture->moveTo(this, place.left, place.top);
  }
  SDL_SetRenderTarget(renderer, before);
  row_ = row;
  return true;
}
