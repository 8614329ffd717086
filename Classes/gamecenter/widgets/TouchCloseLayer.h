// Closes a panel when the player taps beside it: a touch inside the outer rectangle but not on the panel is
// taken, and calls back when it also ends there. Without a callback it only keeps touches from what lies
// below.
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
  Rect outer_, panel_;  // in the world
  Callback<void()> callback_;
};
