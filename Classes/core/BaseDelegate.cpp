#include "core/BaseDelegate.h"

void BaseDelegate::ctrBtn(bool enabled) {
  wanted_ = enabled;
  settle();
}

void BaseDelegate::cover(Node* above) {
  forget(above);
  above_.emplace_back(above);
  if (screen_) screen_->cover(above);
  if (auto* layer = dynamic_cast<BaseDelegate*>(above)) layer->covered_ = this;
  settle();
}

void BaseDelegate::uncover(Node* above) {
  forget(above);
  const auto* screen = dynamic_cast<Node*>(this);
  const bool leaving = screen && !screen->isRunning();
  if (!leaving && controls_ != Controls::Untold) settle();
  if (screen_) screen_->uncover(above);
}

// A screen that leaves together with what lies above it finds it there again when it comes back.
void BaseDelegate::endAbove() {
  const auto* below = dynamic_cast<Node*>(covered_.get());
  if (covered_ && (!below || below->isRunning())) covered_->uncover(dynamic_cast<Node*>(this));
}

void BaseDelegate::joinScreen(BaseDelegate* screen) {
  screen_ = screen;
  followScreen();
}

void BaseDelegate::followScreen() {
  if (screen_ && screen_->controls_ != Controls::Untold) settle();
}

bool BaseDelegate::forget(Node* above) {
  return std::erase_if(above_, [above](const WeakPtr<Node>& node) { return node.get() == above; }) > 0;
}

bool BaseDelegate::isCovered() {
  std::erase_if(above_, [](const WeakPtr<Node>& node) { return !node || !node->getParent(); });
  return !above_.empty();
}

void BaseDelegate::settle() {
  const bool isOn = wanted_ && !isCovered() && !(screen_ && screen_->isSwitchedOff());
  const Controls now = isOn ? Controls::On : Controls::Off;
  if (now == controls_) return;
  controls_ = now;
  switchControls(now == Controls::On);
}
