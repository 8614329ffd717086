// A clipped column of menu items that scrolls by dragging and flicking; a tap activates an item. After a tap
// the column is disabled until its owner enables it again, so that two quick taps choose only one item.
#pragma once

#include <vector>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class VerticalLayer : public Layer {
 public:
  static VerticalLayer* Layer();
  bool Init();
  void Enable() { enabled_ = true; }
  void Disable() { enabled_ = false; }
  void SetVisibleRect(const Rect& rect) { visible_ = rect; }
  void SetStartPos(const Point& place) { start_ = place; }  // the middle of the first item
  void SetSpace(float space) { space_ = space; }
  void SetMargin(float margin) { margin_ = margin; }

  void Add(MenuItem* item);
  void Clear();
  // Fewer than four items never scroll.
  void Scroll(float dy);
  void StartAccelScroll(float distance);
  void StopAccelScroll();
  bool TryBoundAction();  // scrolls back when there is a gap above or below the items; true if it did

  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;
  void onExit() override;
  bool clipsChildren() const override { return true; }
  void visit(Renderer& renderer, const Transform& parent) override;

 private:
  void UpdateAccelScroll(float elapsed);
  MenuItem* itemAt(const Point& place) const;
  void unselectPressed();
  Point start_, touchStart_, lastTouch_;
  Rect visible_{0, 0, 800, 480};
  float space_ = 0, margin_ = 0, velocity_ = 0;
  bool enabled_ = false;
  double pressedAt_ = 0;
  std::vector<Ptr<MenuItem>> items_;
  WeakPtr<MenuItem> pressed_;
};
