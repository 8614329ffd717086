#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float kDragStart = 10;  // points that a finger must move to turn a touch into a drag
constexpr float kStretch = 0.5f;
constexpr float kFarthest = 60;  // points that content can be dragged beyond its end
constexpr float kFriction = 3;
constexpr float kEndFriction = 20;
constexpr float kPull = 12;
constexpr float kStill = 15;       // points a second; slower content stops
constexpr float kCatchable = 100;  // points a second; a touch on faster content only stops it
constexpr float kTopSpeed = 4000;

struct Axis {
  float low, high;
  float limit(float at) const { return std::clamp(at, low, high); }

  float drag(float at, float way, bool bounces) const {
    if (low == high) return at;
    float to = at + way;
    if (!bounces) return limit(to);
    bool outwards = (to > high && way > 0) || (to < low && way < 0);
    return outwards ? std::clamp(at + way * kStretch, low - kFarthest, high + kFarthest) : to;
  }

  float glide(float at, float& speed, float elapsed, bool bounces) const {
    speed *= std::exp(-(at == limit(at) ? kFriction : kEndFriction) * elapsed);
    float to = at + speed * elapsed;
    float end = limit(to);
    if (to == end) return to;
    if (!bounces || low == high) speed = 0;
    if (!bounces) return end;
    to = end + (to - end) * std::exp(-kPull * elapsed);
    return std::abs(to - end) < 0.5f && std::abs(speed) < kStill ? end : to;
  }
};
}  // namespace

ScrollView* ScrollView::create(const Size& view, Node* container) {
  return make<ScrollView>(view, container);
}

ScrollView::ScrollView() : container_(Node::create()) {}

bool ScrollView::init(const Size& view, Node* container) {
  if (!Layer::init()) return false;
  setContentSize(view);
  if (!container) container_->setContentSize(view);
  setContainer(container ? container : container_.get());
  setTouchEnabled(true);
  return true;
}

void ScrollView::setContainer(Node* container) {
  if (!container) return;
  Ptr<Node> old = container_;
  container_ = container;
  if (old != container && old->getParent() == this) removeChild(old);
  container->setAnchorPoint(0, 0);
  container->setPosition(0, 0);
  if (container->getParent() != this) Layer::addChild(container, 0, container->getTag());
}

void ScrollView::addChild(Node* child, int z, int tag) { container_->addChild(child, z, tag); }

void ScrollView::removeAllChildren(bool cleanup) { container_->removeAllChildren(cleanup); }

void ScrollView::setScrolledSize(const Size& size) { container_->setContentSize(size); }

Point ScrollView::getContentOffset() const { return container_->getPosition(); }

void ScrollView::setContentOffset(const Point& offset) {
  container_->setPosition(offset);
  scrolled();
}

Point ScrollView::getMinOffset() const {
  const Size& view = getViewSize();
  const Size& content = getScrolledSize();
  return {std::min(0.0f, view.width - content.width), view.height - content.height};
}

Point ScrollView::getMaxOffset() const { return {0, std::max(0.0f, getMinOffset().y)}; }

void ScrollView::scrolled() {
  if (delegate_) delegate_->scrollViewDidScroll(this);
}

bool ScrollView::follows(bool horizontal) const {
  if (direction_ == ScrollDirection::None) return false;
  if (direction_ == (horizontal ? ScrollDirection::Vertical : ScrollDirection::Horizontal)) return false;
  Point low = getMinOffset(), high = getMaxOffset();
  return horizontal ? low.x < high.x : low.y < high.y;
}

ScrollView* ScrollView::followerOf(Node* from, const Point& way) {
  ScrollView* best = nullptr;
  float farthest = 0;
  for (Node* node = from; node; node = node->getParent()) {
    auto* view = dynamic_cast<ScrollView*>(node);
    if (!view || !view->isTouchEnabled()) continue;
    float along =
        std::max(view->follows(true) ? std::abs(way.x) : 0, view->follows(false) ? std::abs(way.y) : 0);
    if (along <= farthest) continue;
    best = view;
    farthest = along;
  }
  return farthest >= kDragStart ? best : nullptr;
}

bool ScrollView::claimDrag(Node* from, Touch* touch) {
  Ptr<ScrollView> view = followerOf(from, touch->getLocation() - touch->getStartLocation());
  if (!view || view == from || !Input::instance().handOver(touch, view)) return false;
  view->onTouchMoved(touch);
  return true;
}

bool ScrollView::isGliding() const {
  return touches_.empty() && isScheduled(&ScrollView::glide) && std::hypot(speed_.x, speed_.y) > kCatchable;
}

bool ScrollView::isGlidingAround(const Node* node) {
  for (; node; node = node->getParent()) {
    auto* view = dynamic_cast<const ScrollView*>(node);
    if (view && view->isGliding() && view->isTouchEnabled()) return true;
  }
  return false;
}

bool ScrollView::onTouchBegan(Touch* touch) {
  if (!containsWorldPoint(touch->getStartLocation())) return false;
  if (touches_.empty()) {
    dragged_ = isGliding();  // a touch that stops the content is no tap
    finger_ = touch->getStartLocation();
    speed_ = travelled_ = {};
  }
  touches_.push_back(touch);
  return true;
}

void ScrollView::onTouchMoved(Touch* touch) {
  if (touches_.empty() || touches_.front() != touch) return;
  Point at = touch->getLocation();
  if (!dragged_) {
    Point way = at - touch->getStartLocation();
    float distance = std::hypot(way.x, way.y);
    if (distance < kDragStart || claimDrag(this, touch)) return;
    dragged_ = true;
    finger_ = touch->getStartLocation() + way * (kDragStart / distance);
  }
  Point way = convertToNodeSpace(at) - convertToNodeSpace(finger_);
  finger_ = at;
  drag(way);
}

void ScrollView::onTouchEnded(Touch* touch) {
  bool followed = !touches_.empty() && touches_.front() == touch;
  std::erase(touches_, touch);
  if (touches_.empty()) {
    dragged_ = false;
  } else if (followed) {
    finger_ = touches_.front()->getLocation();  // another finger on the view continues the drag
  }
}

void ScrollView::onTouchCancelled(Touch* touch) {
  ScrollView::onTouchEnded(touch);
  if (touches_.empty()) speed_ = travelled_ = {};
}

void ScrollView::onExit() {
  touches_.clear();
  dragged_ = false;
  speed_ = travelled_ = {};
  Layer::onExit();
}

void ScrollView::moveTo(const Point& offset) {
  left_ = offset;
  if (offset == getContentOffset()) return;
  container_->setPosition(offset);
  scrolled();
}

void ScrollView::drag(const Point& way) {
  Point low = getMinOffset(), high = getMaxOffset(), at = getContentOffset(), to = at;
  if (follows(true)) to.x = Axis{low.x, high.x}.drag(at.x, way.x, bounceable_);
  if (follows(false)) to.y = Axis{low.y, high.y}.drag(at.y, way.y, bounceable_);
  travelled_ = travelled_ + (to - at);
  if (!isScheduled(&ScrollView::glide)) schedule(&ScrollView::glide);
  moveTo(to);
}

// Measures the speed of the drag, and moves the content on after the drag.
void ScrollView::glide(float elapsed) {
  if (elapsed <= 0) return;
  if (!touches_.empty() || travelled_ != Point{}) {
    speed_ = speed_ * 0.3f + travelled_ * (0.7f / elapsed);
    speed_ = {std::clamp(speed_.x, -kTopSpeed, kTopSpeed), std::clamp(speed_.y, -kTopSpeed, kTopSpeed)};
    travelled_ = {};
    return;
  }
  Point at = getContentOffset(), to = at, low = getMinOffset(), high = getMaxOffset();
  if (at != left_) {  // something other than a drag or a glide has moved the content
    unschedule(&ScrollView::glide);
    return;
  }
  if (direction_ == ScrollDirection::Horizontal || direction_ == ScrollDirection::Both)
    to.x = Axis{low.x, high.x}.glide(at.x, speed_.x, elapsed, bounceable_);
  if (direction_ == ScrollDirection::Vertical || direction_ == ScrollDirection::Both)
    to.y = Axis{low.y, high.y}.glide(at.y, speed_.y, elapsed, bounceable_);
  bool rests = std::hypot(speed_.x, speed_.y) < kStill && to.x == std::clamp(to.x, low.x, high.x) &&
               to.y == std::clamp(to.y, low.y, high.y);
  if (rests) unschedule(&ScrollView::glide);
  moveTo(to);
}
