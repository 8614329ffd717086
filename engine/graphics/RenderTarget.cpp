#include "engine/graphics/RenderTarget.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <utility>

RenderTarget* RenderTarget::create(int width, int height) { return make<RenderTarget>(width, height); }

bool RenderTarget::init(int width, int height) {
  if (width <= 0 || height <= 0 || !Node::init()) return false;
  const Size points{static_cast<float>(width), static_cast<float>(height)};
  Renderer* renderer = Renderer::current();
  float scale = renderer ? renderer->getPixelsPerPoint() : 1;
  scale = std::min(scale, static_cast<float>(Image::kMaxSide) / std::max(points.width, points.height));
  Ptr<Texture> texture(new Texture());
  auto pixels = [&](float length) { return static_cast<int>(std::ceil(length * scale)); };
  if (!texture->initTarget(pixels(points.width), pixels(points.height), scale)) return false;
  texture_ = texture;
  SpriteFrame* frame = SpriteFrame::create(texture, {0, 0, points.width * scale, points.height * scale});
  sprite_ = Sprite::createWithFrame(frame);
  sprite_->setAnchorPoint(0, 0);
  addChild(sprite_);
  points_ = points;
  return true;
}

void RenderTarget::begin(const ColorA& clear) {
  Renderer* renderer = Renderer::current();
  if (drawing_ || !renderer || !texture_->getDevice()) return;
  drawing_ = true;
  texture_->mask_.clear();
  renderer->pushTarget(texture_, points_, texture_->getPixelsPerPoint());
  auto times = [&](int channel) { return static_cast<Uint8>(channel * clear.a / 255); };
  SDL_SetRenderDrawColor(renderer->getDevice(), times(clear.r), times(clear.g), times(clear.b), clear.a);
  SDL_RenderClear(renderer->getDevice());
}

void RenderTarget::draw(Node* node, const Transform& place) {
  if (!node || !drawing_) return;
  // In the target's picture, x counts from the left even when the game is in Arabic.
  const bool mirrored = std::exchange(Node::mirrored_, false);
  const bool drawsMirrored = std::exchange(Node::drawsMirrored_, false);
  node->visit(*Renderer::current(), place);
  Node::mirrored_ = mirrored;
  Node::drawsMirrored_ = drawsMirrored;
}

ColorA RenderTarget::readPixel(const Point& point) {
  Renderer* renderer = Renderer::current();
  if (!renderer || !texture_->getDevice()) return {0, 0, 0, 0};
  if (drawing_) return renderer->readPixel(point);
  renderer->pushTarget(texture_, points_, texture_->getPixelsPerPoint());
  ColorA pixel = renderer->readPixel(point);
  renderer->popTarget();
  return pixel;
}

void RenderTarget::end() {
  if (!drawing_) return;
  drawing_ = false;
  Renderer::current()->popTarget();
}

bool hitsPixel(Node* node, const Point& world) {
  Renderer* renderer = Renderer::current();
  if (!node || !renderer) return false;
  renderer->beginProbe(world);
  node->drawAlone(*renderer);
  return renderer->endProbe();
}
