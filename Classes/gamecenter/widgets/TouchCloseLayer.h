// Closes a panel when the player taps beside it: calls back after a touch that begins and ends inside the
// outer rectangle but outside the panel. Right after the opening it takes such a touch for the second of two
// quick taps and does nothing. Without a callback it only keeps touches from what lies below.
#pragma once

#include "engine/scene/Layer.h"

class TouchCloseLayer : public Layer {
 public:
  static TouchCloseLayer* Layer(const Rect& outer, const Rect& panel,
                                const Callback<void()>& callback = nullptr);
  bool Init(const Rect& outer, const Rect& panel, const Callback<void()>& callback);
  void execute() { callback_(); }
  bool onTouchBegan(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;

 private:
  bool isOutside(const Point& world) const;
  Rect outer_, panel_;  // in world coordinates
  Callback<void()> callback_;
  double openedAt_ = 0;
};
