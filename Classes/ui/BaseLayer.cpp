#include "ui/BaseLayer.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "engine/ui/Menu.h"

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
  if (!canSwitch(control)) return assertLine("addControl takes menus, panels and views, not a part of them");
  std::erase_if(switched_, [control](const WeakPtr<Node>& node) { return !node || node.get() == control; });
  switched_.emplace_back(control);
  if (control != this) {
    if (auto* panel = dynamic_cast<BaseDelegate*>(control)) return panel->joinScreen(this);
  }
  if (isSwitchedOff() || isControlEnabled()) switchControl(control, isControlEnabled());
}

void BaseLayer::switchControls(bool enabled) {
  setKeypadEnabled(enabled);
  for (const WeakPtr<Node>& control : std::vector(switched_)) {
    if (control) switchControl(control.get(), enabled);
  }
}

bool BaseLayer::canSwitch(Node* control) {
  return dynamic_cast<Menu*>(control) || dynamic_cast<Layer*>(control) ||
         dynamic_cast<BaseDelegate*>(control);
}

void BaseLayer::switchControl(Node* control, bool enabled) {
  if (control == this) return setTouchEnabled(enabled);
  if (auto* menu = dynamic_cast<Menu*>(control)) return menu->setEnabled(enabled);
  if (auto* panel = dynamic_cast<BaseDelegate*>(control)) return panel->followScreen();
  if (auto* view = dynamic_cast<Layer*>(control)) view->setTouchEnabled(enabled);
}

void BaseLayer::onExit() {
  ColorLayer::onExit();
  endAbove();
}

Action* BaseLayer::enterActionScale() {
  setScale(0.5f);
  return Actions::sequence({Actions::scaleTo(0.05f, 1)});
}
