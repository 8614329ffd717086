#include "core/BaseDelegate.h"

#include <algorithm>

void BaseDelegate::ctrBtn(bool enabled) {
  wanted_ = enabled;
  updateControls();
}

void BaseDelegate::cover(Node* above) {
  forget(above);
  if (auto* layer = dynamic_cast<BaseDelegate*>(above)) {
    for (const WeakPtr<Node>& beside : above_) {
      if (beside && beside->getParent() == above->getParent() && beside->getZOrder() > above->getZOrder() &&
          dynamic_cast<BaseDelegate*>(beside.get()))
        above->setZOrder(beside->getZOrder());
    }
    layer->covered_ = this;
  }
  above_.emplace_back(above);
  if (screen_) screen_->cover(above);
  updateControls();
  updateControlsAbove();
}

void BaseDelegate::uncover(Node* above) {
  forget(above);
  const auto* screen = dynamic_cast<Node*>(this);
  const bool leaving = screen && !screen->isRunning();
  if (!leaving && controls_ != Controls::Untold) updateControls();
  if (!leaving) updateControlsAbove();
  if (screen_) screen_->uncover(above);
}

// When a screen and the window above it leave the scene together, the screen stays covered.
void BaseDelegate::endAbove() {
  const auto* below = dynamic_cast<Node*>(covered_.get());
  if (covered_ && (!below || below->isRunning())) covered_->uncover(dynamic_cast<Node*>(this));
}

void BaseDelegate::joinScreen(BaseDelegate* screen) {
  screen_ = screen;
  followScreen();
}

void BaseDelegate::followScreen() {
  if (screen_ && screen_->controls_ != Controls::Untold) updateControls();
}

bool BaseDelegate::forget(Node* above) {
  return std::erase_if(above_, [above](const WeakPtr<Node>& node) { return node.get() == above; }) > 0;
}

bool BaseDelegate::isCovered() {
  std::erase_if(above_, [](const WeakPtr<Node>& node) { return !node || !node->getParent(); });
  return !above_.empty();
}

// Of several windows above the same screen, only the one opened last has its controls on.
bool BaseDelegate::isBehind() const {
  if (!covered_) return false;
  const auto* self = dynamic_cast<const Node*>(this);
  const auto& beside = covered_->above_;
  const auto own = std::find_if(beside.begin(), beside.end(), [&](auto& node) { return node.get() == self; });
  const bool isLast = std::none_of(own, beside.end(), [&](const WeakPtr<Node>& node) {
    return node && node.get() != self && node->getParent() && dynamic_cast<BaseDelegate*>(node.get());
  });
  return !isLast || covered_->isBehind();
}

void BaseDelegate::updateControls() {
  const bool isOn = wanted_ && !isCovered() && !isBehind() && !(screen_ && screen_->isSwitchedOff());
  const Controls now = isOn ? Controls::On : Controls::Off;
  if (now == controls_) return;
  controls_ = now;
  switchControls(now == Controls::On);
}

void BaseDelegate::updateControlsAbove() {
  for (const WeakPtr<Node>& node : std::vector(above_)) {
    auto* layer = dynamic_cast<BaseDelegate*>(node.get());
    if (!layer || layer->covered_.get() != this) continue;
    if (layer->controls_ != Controls::Untold || layer->isBehind()) layer->updateControls();
    layer->updateControlsAbove();
  }
}
