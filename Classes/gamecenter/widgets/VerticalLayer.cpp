#include "gamecenter/widgets/VerticalLayer.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/GCMake.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr size_t kFewest = 4;
constexpr float kTapWay = 50;
constexpr float kFlickWay = 100, kFlickTime = 0.2f;
constexpr float kSlowing = 30;  // the speed (points per frame) that is lost in a second
constexpr float kFrame = 1 / 60.f;
}  // namespace

VerticalLayer* VerticalLayer::Layer() { return gcMake<VerticalLayer>(); }

bool VerticalLayer::Init() {
  if (!Layer::init()) return false;
  setTouchEnabled(true);
  return true;
}

void VerticalLayer::Add(MenuItem* item) {
  Point place = start_;
  if (!items_.empty()) {
    MenuItem* last = items_.back();
    float halves = (last->getContentSize().height + item->getContentSize().height) / 2;
    place = last->getPosition() - Point{0, space_ + halves};
  }
  item->setPosition(place);
  items_.push_back(item);
  addChild(item);
}

void VerticalLayer::Clear() {
  for (auto& item : items_) item->removeFromParent();
  items_.clear();
}

void VerticalLayer::Scroll(float dy) {
  if (items_.size() < kFewest) return;
  for (auto& item : items_) item->setPositionY(item->getPositionY() + dy);
}

void VerticalLayer::StartAccelScroll(float distance) {
  if (items_.size() < kFewest) return;
  velocity_ = 0.1f * distance;
  schedule(&VerticalLayer::UpdateAccelScroll);
}

void VerticalLayer::StopAccelScroll() { unschedule(&VerticalLayer::UpdateAccelScroll); }

void VerticalLayer::UpdateAccelScroll(float elapsed) {
  float slower = std::abs(velocity_) - kSlowing * elapsed;
  if (slower <= 0) return StopAccelScroll();
  velocity_ = std::copysign(slower, velocity_);
  Scroll(velocity_ * elapsed / kFrame);
  if (TryBoundAction()) StopAccelScroll();
}

bool VerticalLayer::TryBoundAction() {
  if (items_.size() < kFewest) return false;
  Rect first = GetRectFromNode(items_.front()), last = GetRectFromNode(items_.back());
  float gapAbove = visible_.maxY() - first.maxY();
  float gapBelow = last.minY() - visible_.minY();
  if (gapAbove > 0.01f) {
    Scroll(gapAbove - margin_);
  } else if (gapBelow > 0.01f) {
    Scroll(margin_ - gapBelow);
  } else {
    return false;
  }
  return true;
}

MenuItem* VerticalLayer::itemAt(const Point& place) const {
  for (const auto& item : items_) {
    if (GetRectFromNode(item).contains(place)) return item;
  }
  return nullptr;
}

void VerticalLayer::unselectPressed() {
  if (pressed_) pressed_->unselect();
}

bool VerticalLayer::onTouchBegan(Touch* touch) {
  if (!enabled_) return false;
  const bool wasMoving = isScheduled(&VerticalLayer::UpdateAccelScroll);
  StopAccelScroll();
  unselectPressed();
  pressed_ = nullptr;
  const Point place = convertToNodeSpace(touch->getLocation());
  if (!visible_.contains(place)) return false;
  touchStart_ = lastTouch_ = place;
  if (!wasMoving) pressed_ = itemAt(place);
  if (pressed_) pressed_->select();
  pressedAt_ = Clock::seconds();
  return true;
}

void VerticalLayer::onTouchMoved(Touch* touch) {
  const Point place = convertToNodeSpace(touch->getLocation());
  unselectPressed();
  if (pressed_ && itemAt(place) == pressed_.get()) pressed_->select();
  Scroll(place.y - lastTouch_.y);
  lastTouch_ = place;
  TryBoundAction();
}

void VerticalLayer::onTouchEnded(Touch* touch) {
  Ptr<Node> alive = this;
  unselectPressed();
  const Point place = convertToNodeSpace(touch->getLocation());
  float way = place.y - touchStart_.y;
  if (pressed_ && itemAt(place) == pressed_.get() && std::abs(way) <= kTapWay) {
    enabled_ = false;  // so that two quick taps choose only one item
    pressed_->activate();
  } else if (Clock::seconds() - pressedAt_ < kFlickTime && std::abs(way) > kFlickWay) {
    StartAccelScroll(way);
  }
}

void VerticalLayer::onTouchCancelled(Touch* touch) { unselectPressed(); }

void VerticalLayer::onExit() {
  logLine("verticalexit");
  Layer::onExit();
}

void VerticalLayer::visit(Renderer& renderer, const Transform& parent) {
  if (!isVisible()) return;
  renderer.pushClip(visible_, parent * getParentTransform());
  Layer::visit(renderer, parent);
  renderer.popClip();
}
