#include "engine/graphics/Sprite.h"

#include <algorithm>

Sprite* Sprite::create() { return make<Sprite>(); }

Sprite* Sprite::create(const std::string& file) {
  return createWithTexture(TextureCache::instance().add(file));
}

Sprite* Sprite::createWithFrame(const std::string& frameName) {
  return createWithFrame(SpriteFrameCache::instance().get(frameName));
}

Sprite* Sprite::createWithFrame(SpriteFrame* frame) {
  Ptr<Sprite> sprite(new Sprite());
  if (!sprite->initWithFrame(frame)) return nullptr;
  keepForFrame(sprite);
  return sprite;
}

Sprite* Sprite::createWithTexture(Texture* texture) { return createWithFrame(SpriteFrame::create(texture)); }

Sprite::Sprite() { setAnchorPoint(0.5f, 0.5f); }

bool Sprite::init() { return Node::init(); }

bool Sprite::initWithFile(const std::string& file) {
  return initWithTexture(TextureCache::instance().add(file));
}

bool Sprite::initWithFrame(const std::string& frameName) {
  return initWithFrame(SpriteFrameCache::instance().get(frameName));
}

bool Sprite::initWithFrame(SpriteFrame* frame) {
  if (!frame || !Sprite::init()) return false;
  setFrame(frame);
  return true;
}

bool Sprite::initWithTexture(Texture* texture) { return initWithFrame(SpriteFrame::create(texture)); }

void Sprite::setFrame(SpriteFrame* frame) {
  frame_ = frame;
  setContentSize(frame ? frame->getSize() : Size());
}

void Sprite::setFrame(const std::string& frameName) { setFrame(SpriteFrameCache::instance().get(frameName)); }

void Sprite::draw(Renderer& renderer, const Transform& world) {
  if (!frame_) return;
  Rect box = frame_->getBox();
  Rect source = frame_->rect;
  if (flippedX_) {
    box.origin.x = frame_->getSize().width - box.maxX();
    source.origin.x = source.maxX();
    source.size.width = -source.size.width;
  }
  renderer.picture(frame_->getTexture(), source, box, upright(world), {getColor(), getOpacity()});
}

NineSlice* NineSlice::create(const std::string& file) {
  Ptr<NineSlice> slice(new NineSlice());
  if (!slice->initWithFile(file)) return nullptr;
  keepForFrame(slice);
  return slice;
}

NineSlice* NineSlice::createWithFrame(const std::string& frameName) {
  Ptr<NineSlice> slice(new NineSlice());
  if (!slice->initWithFrame(frameName)) return nullptr;
  keepForFrame(slice);
  return slice;
}

NineSlice::NineSlice() { setAnchorPoint(0.5f, 0.5f); }

bool NineSlice::initWithFile(const std::string& file) {
  return initWithFrame(SpriteFrame::create(TextureCache::instance().add(file)));
}

bool NineSlice::initWithFrame(const std::string& frameName) {
  return initWithFrame(SpriteFrameCache::instance().get(frameName));
}

bool NineSlice::initWithFrame(SpriteFrame* frame) {
  if (!frame || !Node::init()) return false;
  frame_ = frame;
  setContentSize(frame->getSize());
  return true;
}

namespace {
// The edges of the three columns, or of the three rows, into which a NineSlice cuts its picture.
struct Axis {
  float source[4];  // in pixels of the untrimmed picture
  float place[4];   // in points of the node
};

Axis cutAxis(float pixels, float pixelsPerPoint, float length) {
  float third = pixels / 3;
  float end = std::min(third / pixelsPerPoint, length / 2);
  return {{0, third, pixels - third, pixels}, {0, end, length - end, length}};
}
}  // namespace

void NineSlice::draw(Renderer& renderer, const Transform& world) {
  if (!frame_) return;
  const Size& size = getContentSize();
  const SpriteFrame& frame = *frame_;
  Axis across = cutAxis(frame.untrimmedWidth, frame.pixelsPerPoint, size.width);
  Axis down = cutAxis(frame.untrimmedHeight, frame.pixelsPerPoint, size.height);
  Rect drawn(frame.offset, frame.rect.size);  // the trimmed picture's place in the untrimmed one
  ColorA tint(getColor(), getOpacity());
  const Transform place = upright(world);
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      Rect cell(across.source[column], down.source[row], across.source[column + 1] - across.source[column],
                down.source[row + 1] - down.source[row]);
      Rect part = cell.intersection(drawn);
      if (part.size.width <= 0 || part.size.height <= 0) continue;
      float scaleX = (across.place[column + 1] - across.place[column]) / cell.size.width;
      float scaleY = (down.place[row + 1] - down.place[row]) / cell.size.height;
      float top = down.place[row] + (part.minY() - cell.minY()) * scaleY;
      Rect box(across.place[column] + (part.minX() - cell.minX()) * scaleX,
               size.height - top - part.size.height * scaleY, part.size.width * scaleX,
               part.size.height * scaleY);
      Rect source(part.origin - frame.offset + frame.rect.origin, part.size);
      renderer.picture(frame.getTexture(), source, box, place, tint);
    }
  }
}
