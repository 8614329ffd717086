#include "ui/BaseLayer.h"

#include "engine/scene/Action.h"

bool BaseLayer::init() { return initWithColor({0, 0, 0, 0}); }

void BaseLayer::returnBack(BaseLayer* child) {
  Ptr<BaseLayer> parent = dynamic_cast<BaseLayer*>(child->getParent());
  if (parent) parent->restore(child);
}

Action* BaseLayer::enterActionScale() {
  setScale(0.5f);
  return Actions::sequence({Actions::scaleTo(0.05f, 1)});
}

Action* BaseLayer::exitActionScale(const Callback<void()>& callback) {
  return Actions::sequence(
      {Actions::scaleTo(0.1f, 0.5f), Actions::call([callback = callback.hold()](Node*) { callback(); })});
}
