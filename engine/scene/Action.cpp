#include "engine/scene/Action.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"

namespace {
constexpr float kRounding = 1e-4f;  // tolerated rounding error, so that ten steps of 0.1 s make a second

template <class T>
T* handOut(T* action) {
  const Ptr<T> object = action;
  keepForFrame(object);
  return object;
}

// --- Actions that consist of other actions ---

class Group : public Action {
 public:
  explicit Group(const std::vector<Action*>& steps) {
    for (Action* step : steps) {
      if (step) steps_.push_back(step);
    }
  }
  bool isInstant() const override {
    return std::all_of(steps_.begin(), steps_.end(), [](const auto& step) { return step->isInstant(); });
  }
  void setAwake(bool awake) override {
    for (const auto& step : steps_) step->setAwake(awake);
  }

 protected:
  void setEnd(End end) override {
    Action::setEnd(end);
    for (const auto& step : steps_) Action::setEnd(step, end);
  }
  bool mayRun(const Action& step) const {
    return getEnd() == End::None || (getEnd() == End::Removed && step.isInstant());
  }
  std::vector<Ptr<Action>> steps_;
};

class Sequence : public Group {
 public:
  using Group::Group;
  void start(Node* target) override {
    Group::start(target);
    turn_ = 0;
    begun_ = false;
  }
  float step(float elapsed) override {
    for (; turn_ < steps_.size(); ++turn_, begun_ = false) {
      const Ptr<Action> step = steps_[turn_];
      if (!mayRun(*step)) return elapsed;
      const Node* target = getTarget();
      if (target && !target->isRunning() && !step->isInstant() && getEnd() == End::None) return -1;
      if (!begun_) {
        const End end = getEnd();
        step->start(getTarget());
        Action::setEnd(step, end);
        begun_ = true;
      }
      elapsed = step->step(elapsed);
      if (elapsed < 0) return -1;
    }
    return elapsed;
  }

 private:
  size_t turn_ = 0;
  bool begun_ = false;
};

class Together : public Group {
 public:
  using Group::Group;
  void start(Node* target) override {
    Group::start(target);
    ended_.assign(steps_.size(), false);
    for (const auto& step : steps_) step->start(target);
  }
  float step(float elapsed) override {
    float left = elapsed;
    bool done = true;
    for (size_t i = 0; i < steps_.size(); ++i) {
      if (ended_[i] || !mayRun(*steps_[i])) continue;
      const float rest = steps_[i]->step(elapsed);
      ended_[i] = rest >= 0;
      done = done && ended_[i];
      left = std::min(left, rest);
    }
    return done ? left : -1;
  }

 private:
  std::vector<bool> ended_;
};

class Repeat : public Group {
 public:
  Repeat(Action* action, int times) : Group({action}), times_(times) {}  // times below 0: for ever
  bool isInstant() const override { return times_ >= 0 && Group::isInstant(); }
  void start(Node* target) override {
    Group::start(target);
    done_ = 0;
    if (!steps_.empty()) steps_[0]->start(target);
  }
  float step(float elapsed) override {
    if (steps_.empty()) return elapsed;
    while (times_ < 0 || done_ < times_) {
      if (!mayRun(*steps_[0])) return elapsed;
      const float left = steps_[0]->step(elapsed);
      if (left < 0) return -1;
      ++done_;
      if (getEnd() == End::None) steps_[0]->start(getTarget());
      if (times_ < 0 && left >= elapsed) return -1;  // an action that takes no time is repeated once a frame
      elapsed = left;
    }
    return elapsed;
  }

 private:
  int times_, done_ = 0;
};

// --- Changes over time ---

class Timed : public Action {
 public:
  explicit Timed(float seconds) : seconds_(std::max(seconds, 0.f)) {}
  void start(Node* target) override {
    Action::start(target);
    time_ = 0;
    if (target) begin(*target);
  }
  float step(float elapsed) override {
    time_ += elapsed;
    const bool done = time_ + kRounding >= seconds_;
    if (Node* target = getTarget()) progress(*target, done ? 1 : time_ / seconds_);
    return done ? std::max(time_ - seconds_, 0.f) : -1;
  }
  float getSeconds() const { return seconds_; }
  virtual void begin(Node& node) {}
  // Shows `part` of the change. When the action's time is over, `part` is exactly 1.
  virtual void progress(Node& node, float part) = 0;

 private:
  float seconds_, time_ = 0;
};

class Delay : public Timed {
 public:
  using Timed::Timed;
  void progress(Node&, float) override {}
};

float between(float from, float to, float part) { return part == 1 ? to : from + (to - from) * part; }

class JumpTo : public Timed {
 public:
  JumpTo(float seconds, const Point& to, float height, int jumps)
      : Timed(seconds), to_(to), height_(height), jumps_(jumps) {}
  void begin(Node& node) override { from_ = node.getPosition(); }
  void progress(Node& node, float part) override {
    const float hop = std::fmod(part * static_cast<float>(jumps_), 1.f);
    node.setPosition(Point{between(from_.x, to_.x, part),
                           between(from_.y, to_.y, part) + (part == 1 ? 0 : height_ * 4 * hop * (1 - hop))});
  }

 private:
  Point from_, to_;
  float height_;
  int jumps_;
};

// When several MoveBy actions move a node at the same time, their ways add up.
class MoveBy : public Timed {
 public:
  MoveBy(float seconds, const Point& way) : Timed(seconds), way_(way) {}
  void begin(Node&) override { gone_ = {}; }
  void progress(Node& node, float part) override {
    const Point gone = way_ * part;
    node.setPosition(node.getPosition() + (gone - gone_));
    gone_ = gone;
  }

 private:
  Point way_, gone_;
};

class ScaleTo : public Timed {
 public:
  ScaleTo(float seconds, float x, float y) : Timed(seconds), x_(x), y_(y) {}
  void begin(Node& node) override {
    fromX_ = node.getScaleX();
    fromY_ = node.getScaleY();
  }
  void progress(Node& node, float part) override {
    const float x = between(fromX_, x_, part), y = between(fromY_, y_, part);
    if (x == y) return node.setScale(x);
    node.setScale(x, y);
  }

 private:
  float x_, y_, fromX_ = 1, fromY_ = 1;
};

// Turns the shorter way.
class RotateTo : public Timed {
 public:
  RotateTo(float seconds, float degrees) : Timed(seconds), to_(degrees) {}
  void begin(Node& node) override { from_ = to_ - std::remainder(to_ - node.getRotation(), 360.f); }
  void progress(Node& node, float part) override { node.setRotation(between(from_, to_, part)); }

 private:
  float to_, from_ = 0;
};

class RotateBy : public Timed {
 public:
  RotateBy(float seconds, float degrees) : Timed(seconds), way_(degrees) {}
  void begin(Node& node) override { from_ = node.getRotation(); }
  void progress(Node& node, float part) override { node.setRotation(from_ + way_ * part); }

 private:
  float way_, from_ = 0;
};

class Fade : public Timed {
 public:
  Fade(float seconds, uint8_t to, bool fromNothing) : Timed(seconds), to_(to), fromNothing_(fromNothing) {}
  void begin(Node& node) override { from_ = fromNothing_ ? 0 : node.getOpacity(); }
  void progress(Node& node, float part) override {
    node.setOpacity(static_cast<uint8_t>(std::lround(between(from_, to_, part))));
  }

 private:
  uint8_t to_;
  bool fromNothing_;
  float from_ = 0;
};

class ElasticOut : public Timed {
 public:
  ElasticOut(Timed* inner, float period) : Timed(inner->getSeconds()), inner_(inner), period_(period) {}
  void start(Node* target) override {
    inner_->start(target);
    Timed::start(target);
  }
  void progress(Node& node, float part) override {
    constexpr float kTurn = 6.28318530717959f;
    const float swing = std::exp2(-10 * part) * std::sin((part - period_ / 4) * kTurn / period_) + 1;
    inner_->progress(node, part == 0 || part == 1 ? part : swing);
  }

 private:
  Ptr<Timed> inner_;
  float period_;
};

// --- Instant steps ---

class Instant : public Action {
 public:
  explicit Instant(Callback<void(Node*)> call) : call_(std::move(call)) {}
  bool isInstant() const override { return true; }
  float step(float elapsed) override {
    call_(getTarget());
    return elapsed;
  }
  void setAwake(bool awake) override { keepForFrame(std::exchange(held_, awake ? call_.target() : nullptr)); }

 private:
  Callback<void(Node*)> call_;
  Ptr<Ref> held_;
};
}  // namespace

namespace Actions {

Action* sequence(std::vector<Action*> steps) { return handOut(new Sequence(steps)); }
Action* together(std::vector<Action*> steps) { return handOut(new Together(steps)); }
Action* repeat(Action* action, int times) { return handOut(new Repeat(action, std::max(times, 0))); }
Action* repeatForever(Action* action) { return handOut(new Repeat(action, -1)); }
Action* delay(float seconds) { return handOut(new Delay(seconds)); }

Action* moveTo(float seconds, const Point& position) { return jumpTo(seconds, position, 0, 0); }
Action* moveBy(float seconds, const Point& way) { return handOut(new MoveBy(seconds, way)); }
Action* jumpTo(float seconds, const Point& position, float height, int jumps) {
  return handOut(new JumpTo(seconds, position, height, jumps));
}
Action* scaleTo(float seconds, float scale) { return scaleTo(seconds, scale, scale); }
Action* scaleTo(float seconds, float scaleX, float scaleY) {
  return handOut(new ScaleTo(seconds, scaleX, scaleY));
}
Action* rotateTo(float seconds, float degrees) { return handOut(new RotateTo(seconds, degrees)); }
Action* rotateBy(float seconds, float degrees) { return handOut(new RotateBy(seconds, degrees)); }
Action* fadeTo(float seconds, uint8_t opacity) { return handOut(new Fade(seconds, opacity, false)); }
Action* fadeIn(float seconds) { return handOut(new Fade(seconds, 255, true)); }

Action* elasticOut(Action* action, float period) {
  auto* timed = dynamic_cast<Timed*>(action);
  return timed && period > 0 ? handOut(new ElasticOut(timed, period)) : action;
}

Action* show(bool visible) {
  return handOut(new Instant([visible](Node* node) {
    if (node) node->setVisible(visible);
  }));
}
Action* call(const Callback<void(Node*)>& callback) { return handOut(new Instant(callback)); }
Action* removeSelf() {
  return handOut(new Instant([](Node* node) {
    if (node) node->removeFromParent();
  }));
}

}  // namespace Actions
