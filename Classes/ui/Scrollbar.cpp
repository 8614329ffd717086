#include "ui/Scrollbar.h"

#include <algorithm>

#include "ui/MyView.h"

namespace {
constexpr float kEnd = 10;
}

MyScrollbar* MyScrollbar::bar(float width, int maxIndex) { return make<MyScrollbar>(width, maxIndex); }

bool MyScrollbar::init(float width, int maxIndex) {
  if (!initWithColor({0, 0, 0, 128}, width, 4)) return false;
  maxIndex_ = maxIndex;
  if (NineSlice* groove = NineSlice::createWithFrame("slide_groove.png")) {
    groove->setContentSize({width + 2 * kEnd, groove->getContentSize().height});
    MyView::addChildNode(this, groove, {width / 2, 2});
  }
  fill_ = NineSlice::createWithFrame("slide_fill.png");
  if (fill_) MyView::addChildNode(this, fill_, {0, 0.5f}, {-kEnd + 2, 2});
  showFill(0);
  knob_ = MyView::createSharedSprite(this, "slide_btn.png", {0, 2});
  return knob_;
}

void MyScrollbar::showFill(float x) {
  if (!fill_) return;
  fill_->setVisible(x > 0);
  fill_->setContentSize({x + kEnd, fill_->getContentSize().height});
}

bool MyScrollbar::isOnKnob(Touch* touch) const { return knob_->containsWorldPoint(touch->getLocation()); }

void MyScrollbar::dragKnob(Touch* touch) {
  float width = getContentSize().width;
  float x = std::clamp(convertToNodeSpace(touch->getLocation()).x, 0.0f, width);
  knob_->setPositionX(x);
  showFill(x);
  if (width > 0) index_ = static_cast<int>(x * static_cast<float>(maxIndex_) / width);
}

MyScrollbarControl* MyScrollbarControl::bar(float width, int maxIndex) {
  return make<MyScrollbarControl>(width, maxIndex);
}

bool MyScrollbarControl::init(float width, int maxIndex) {
  setSwallowsTouches(false);
  return MyScrollbar::init(width, maxIndex);
}

bool MyScrollbarControl::onTouchBegan(Touch* touch) {
  dragging_ = isOnKnob(touch);
  return true;
}
void MyScrollbarControl::onTouchMoved(Touch* touch) {
  if (dragging_) dragKnob(touch);
}
void MyScrollbarControl::onTouchEnded(Touch* touch) { dragging_ = false; }
void MyScrollbarControl::onTouchCancelled(Touch* touch) { dragging_ = false; }

ControlBar* ControlBar::create(ControlBarDelegate* delegate, float width, int maxIndex) {
  return make<ControlBar>(delegate, width, maxIndex);
}

bool ControlBar::init(ControlBarDelegate* delegate, float width, int maxIndex) {
  if (!MyScrollbar::init(width, maxIndex)) return false;
  delegate_ = delegate;
  enabled_ = true;
  setTouchEnabled(true);
  return true;
}

bool ControlBar::onTouchBegan(Touch* touch) { return enabled_ && isOnKnob(touch); }

void ControlBar::onTouchMoved(Touch* touch) {
  dragKnob(touch);
  if (delegate_) delegate_->ControlBarMoved(getIndex());
}
