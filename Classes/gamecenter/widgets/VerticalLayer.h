// A scrolling column of menu items. The column takes touches after `Enable`, until an item is tapped.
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
  void Scroll(float dy);
  void StartAccelScroll(float distance);
  void StopAccelScroll();
  bool TryBoundAction();  // closes a gap above or below the items; true if there was one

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
