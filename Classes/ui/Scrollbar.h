// Sliders: the player picks a whole number between 0 and a maximum by moving a knob.
#pragma once

#include "engine/base/WeakInterface.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Layer.h"

class ControlBarDelegate {
 public:
  virtual ~ControlBarDelegate() = default;
  virtual void ControlBarMoved(int index) = 0;
};

// The base of the two sliders below. `setIndex` does not move the knob.
class MyScrollbar : public ColorLayer {
 public:
  static MyScrollbar* bar(float width, int maxIndex);
  using ColorLayer::init;
  bool init(float width, int maxIndex);
  int getIndex() const { return index_; }
  void setIndex(int index) { index_ = index; }
  int getMaxIndex() const { return maxIndex_; }
  void setMaxIndex(int maxIndex) { maxIndex_ = maxIndex; }

 protected:
  bool isOnKnob(Touch* touch) const;
  void dragKnob(Touch* touch);

 private:
  void showFill(float x);
  Ptr<Sprite> knob_;
  Ptr<NineSlice> fill_;
  int index_ = 0, maxIndex_ = 0;
};

// A slider that receives no touches by itself: its owner calls `onTouchBegan`, `onTouchMoved` and so on.
class MyScrollbarControl : public MyScrollbar {
 public:
  static MyScrollbarControl* bar(float width, int maxIndex);
  bool init(float width, int maxIndex);
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;

 private:
  bool dragging_ = false;
};

// A slider that receives touches by itself. Tells its delegate the picked number whenever the finger moves.
class ControlBar : public MyScrollbar {
 public:
  static ControlBar* create(ControlBarDelegate* delegate, float width, int maxIndex);
  using MyScrollbar::init;
  virtual bool init(ControlBarDelegate* delegate, float width, int maxIndex);
  virtual bool isEnabled() const { return enabled_; }
  virtual void setEnabled(bool enabled) { enabled_ = enabled; }
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;

 private:
  WeakInterface<ControlBarDelegate> delegate_;
  bool enabled_ = false;
};
