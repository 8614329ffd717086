#include "engine/graphics/Texture.h"

#include <SDL.h>

#include <algorithm>
#include <future>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/TexturePage.h"
#include "engine/services/Files.h"

namespace {
std::unordered_map<std::string, std::future<Pixels>>& prepared() {
  static auto* pictures = new std::unordered_map<std::string, std::future<Pixels>>;
  return *pictures;
}
}  // namespace

Texture* Texture::create(const Image& image) { return make<Texture>(image); }

Texture::Texture() = default;

Texture::~Texture() { moveTo(nullptr, 0, 0); }

bool Texture::init(const Image& image) {
  width_ = image.width;
  height_ = image.height;
  pixelsPerPoint_ = image.pixelsPerPoint;
  size_t pixels = static_cast<size_t>(width_) * static_cast<size_t>(height_);
  if (pixels == 0 || image.pixels.size() != pixels * 4) return false;
  fillMask(image.pixels.data());
  if (!Renderer::current()) return true;
  if (!createPage(SDL_TEXTUREACCESS_STATIC)) return false;
  return SDL_UpdateTexture(getDevice(), nullptr, image.pixels.data(), width_ * 4) == 0;
}

bool Texture::initTarget(int width, int height, float pixelsPerPoint) {
  width_ = width;
  height_ = height;
  pixelsPerPoint_ = pixelsPerPoint;
  return !Renderer::current() || createPage(SDL_TEXTUREACCESS_TARGET);
}

bool Texture::createPage(int access) {
  TexturePage* page = make<TexturePage>(width_, height_, access);
  if (page) moveTo(page, 0, 0);
  return page;
}

void Texture::moveTo(TexturePage* page, int left, int top) {
  if (page_) std::erase(page_->textures, this);
  page_ = page;
  left_ = left;
  top_ = top;
  if (page) page->textures.push_back(this);
}

SDL_Rect Texture::getPlaceOnPage() const { return {left_, top_, width_, height_}; }

SDL_Texture* Texture::getDevice() const { return page_ ? page_->getDevice() : nullptr; }

Size Texture::getSize() const {
  return {static_cast<float>(width_) / pixelsPerPoint_, static_cast<float>(height_) / pixelsPerPoint_};
}

void Texture::fillMask(const uint8_t* pixels) const {
  mask_.assign(static_cast<size_t>(width_) * static_cast<size_t>(height_), true);
  for (size_t i = 0, count = mask_.size(); i < count; ++i) {
    if (pixels[i * 4 + 3] == 0) mask_[i] = false;
  }
}

void Texture::readMask() const {
  std::vector<uint8_t> pixels(static_cast<size_t>(width_) * static_cast<size_t>(height_) * 4);
  if (SDL_Texture* device = getDevice()) {
    SDL_Renderer* renderer = Renderer::current()->getDevice();
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, device);
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data(), width_ * 4);
    SDL_SetRenderTarget(renderer, before);
  }
  fillMask(pixels.data());
}

bool Texture::isSolid(int x, int y) const {
  if (x < 0 || y < 0 || x >= width_ || y >= height_) return false;
  if (mask_.empty()) readMask();
  return mask_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)];
}

TextureCache& TextureCache::instance() {
  static auto* cache = new TextureCache;  // never destroyed, since objects may use it at exit
  return *cache;
}

void TextureCache::prepare(const std::string& path) {
  if (get(path) || prepared().contains(path)) return;
  prepared()[path] = std::async([file = Files::instance().resolve(path)] {
    std::string bytes;
    Files::instance().read(file, bytes);
    return Pixels::read(bytes);
  });
}

Texture* TextureCache::add(const std::string& path) {
  if (Texture* known = get(path)) return known;
  const auto ready = prepared().extract(path);
  Ptr<Image> image = ready ? make<Image>(ready.mapped().get()) : nullptr;
  if (!image) image = Image::createFromFile(path);
  if (!image) return nullptr;
  Texture* texture = add(path, *image);
  std::vector<uint8_t>().swap(image->pixels);  // frees the pixels now; the image stays until the frame's end
  return texture;
}

Texture* TextureCache::add(const std::string& key, const Image& image) {
  Texture* texture = Texture::create(image);
  if (texture) textures_[key] = texture;
  return texture;
}

Texture* TextureCache::get(const std::string& key) const {
  auto found = textures_.find(key);
  return found == textures_.end() ? nullptr : found->second.get();
}

void TextureCache::remove(const std::string& key) { textures_.erase(key); }

void TextureCache::remove(Texture* texture) {
  std::erase_if(textures_, [&](const auto& entry) { return entry.second == texture; });
}

void TextureCache::removeUnused() {
  prepared().clear();
  std::erase_if(textures_, [](const auto& entry) { return !entry.second->isShared(); });
}

// The texture may be destroyed already, so the pointer is only compared.
void TextureCache::removeUnused(const Texture* texture) {
  std::erase_if(textures_, [&](const auto& entry) {
    return entry.second.get() == texture && !entry.second->isShared();
  });
}

void TextureCache::clear() {
  textures_.clear();
  prepared().clear();
}
