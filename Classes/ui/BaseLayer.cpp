#include "ui/BaseLayer.h"

#include <algorithm>

#include "engine/scene/Action.h"
#include "engine/ui/Menu.h"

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

bool BaseDelegate::forget(Node* above) {
  return std::erase_if(above_, [above](const WeakPtr<Node>& node) { return node.get() == above; }) > 0;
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
  const Ptr<BaseLayer> alive = child, parent = dynamic_cast<BaseLayer*>(child->getParent());
  if (!parent) return;
  const bool counted = parent->forget(child);
  parent->restore(child);
  if (counted && child->getParent() == parent) parent->cover(child);
}

void BaseLayer::addControl(Node* control) {
  if (!control) return;
  std::erase_if(switched_, [](const WeakPtr<Node>& node) { return !node; });
  switched_.emplace_back(control);
  if (isSwitchedOff()) switchControl(control, false);
}

void BaseLayer::switchControls(bool enabled) {
  setKeypadEnabled(enabled);
  for (const WeakPtr<Node>& control : std::vector(switched_)) {
    if (control) switchControl(control.get(), enabled);
  }
}

void BaseLayer::switchControl(Node* control, bool enabled) {
  if (control == this) return setTouchEnabled(enabled);
  if (auto* menu = dynamic_cast<Menu*>(control)) return menu->setEnabled(enabled);
  if (auto* panel = dynamic_cast<BaseDelegate*>(control)) return panel->ctrBtn(enabled);
  if (auto* view = dynamic_cast<Layer*>(control)) view->setTouchEnabled(enabled);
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
