#include "engine/graphics/Sprite.h"
#include "engine/scene/Action.h"

namespace {
class Animate : public Action {
 public:
  Animate(std::vector<Ptr<SpriteFrame>> frames, float seconds)
      : frames_(std::move(frames)), seconds_(seconds) {}
  void start(Node* target) override {
    Action::start(target);
    time_ = 0;
    shown_ = frames_.size();
  }
  float step(float elapsed) override {
    constexpr float kRounding = 1e-4f;
    if (frames_.empty()) return elapsed;
    time_ += elapsed;
    const float whole = seconds_ * static_cast<float>(frames_.size());
    const bool done = time_ + kRounding >= whole;
    show(done ? frames_.size() - 1 : static_cast<size_t>((time_ + kRounding) / seconds_));
    return done ? std::max(time_ - whole, 0.f) : -1;
  }

 private:
  void show(size_t frame) {
    auto* sprite = dynamic_cast<Sprite*>(getTarget());
    if (sprite && frame != shown_) sprite->setFrame(frames_[frame]);
    shown_ = frame;
  }
  std::vector<Ptr<SpriteFrame>> frames_;
  float seconds_, time_ = 0;
  size_t shown_ = 0;
};
}  // namespace

Action* Actions::animate(const std::vector<Ptr<SpriteFrame>>& frames, float seconds) {
  const Ptr<Action> action = new Animate(frames, seconds);
  keepForFrame(action);
  return action;
}
