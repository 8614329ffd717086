#include "gamecenter/widgets/TouchCloseLayer.h"

#include "gamecenter/core/GCMake.h"

TouchCloseLayer* TouchCloseLayer::Layer(const Rect& outer, const Rect& panel,
                                        const Callback<void()>& callback) {
  return gcMake<TouchCloseLayer>(outer, panel, callback);
}

bool TouchCloseLayer::Init(const Rect& outer, const Rect& panel, const Callback<void()>& callback) {
  outer_ = outer;
  panel_ = panel;
  callback_ = callback;
  setTouchEnabled(true);
  return true;
}

bool TouchCloseLayer::isOutside(const Point& world) const {
  const Point here = convertToNodeSpace(world);
  return outer_.contains(here) && !panel_.contains(here);
}

bool TouchCloseLayer::onTouchBegan(Touch* touch) { return isOutside(touch->getLocation()); }

void TouchCloseLayer::onTouchEnded(Touch* touch) {
  if (isOutside(touch->getLocation())) execute();
}
