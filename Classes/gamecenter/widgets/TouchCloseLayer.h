// Closes a panel when the player taps beside it: `callback` is called for a tap inside `outer` but outside
// `panel`. Without a callback, the layer only keeps these taps from the page behind.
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
  Rect outer_, panel_;  // in this layer's coordinates
  Callback<void()> callback_;
};
