#include "ui/BaseLayer.h"

#include <algorithm>

#include "engine/scene/Action.h"

void BaseDelegate::ctrBtn(bool enabled) {
  wanted_ = enabled;
  settle();
}

void BaseDelegate::cover(Node* above) {
  forget(above);
  above_.emplace_back(above);
  settle();
}

void BaseDelegate::uncover(Node* above) {
  forget(above);
  const auto* screen = dynamic_cast<Node*>(this);
  const bool leaving = screen && !screen->isRunning();
  if (!leaving && controls_ != Controls::Untold) settle();
}

void BaseDelegate::forget(Node* above) {
  std::erase_if(above_, [above](const WeakPtr<Node>& node) { return node.get() == above; });
}

bool BaseDelegate::isCovered() {
  std::erase_if(above_, [](const WeakPtr<Node>& node) { return !node || !node->getParent(); });
  return !above_.empty();
}

void BaseDelegate::settle() {
  Controls now = wanted_ && !isCovered() ? Controls::On : Controls::Off;
  if (now == controls_) return;
  controls_ = now;
  switchControls(now == Controls::On);
}

bool BaseLayer::init() { return initWithColor({0, 0, 0, 0}); }

void BaseLayer::openAbove(BaseLayer* child, int z, int tag) {
  if (!child) return;
  addChild(child, z, tag);
  cover(child);
}

void BaseLayer::returnBack(BaseLayer* child) {
  Ptr<BaseLayer> parent = dynamic_cast<BaseLayer*>(child->getParent());
  if (!parent) return;
  parent->forget(child);
  parent->restore(child);
}

// A child that is removed without having ended gives the controls back too.
void BaseLayer::onExit() {
  ColorLayer::onExit();
  auto* parent = dynamic_cast<BaseLayer*>(getParent());
  if (parent && parent->isRunning()) parent->uncover(this);
}

Action* BaseLayer::enterActionScale() {
  setScale(0.5f);
  return Actions::sequence({Actions::scaleTo(0.05f, 1)});
}

Action* BaseLayer::exitActionScale(const Callback<void()>& callback) {
  return Actions::sequence(
      {Actions::scaleTo(0.1f, 0.5f), Actions::call([callback = callback.hold()](Node*) { callback(); })});
}
