// Actions change a node over time. Node::runAction runs them.
//
//   coin->runAction(Actions::sequence({
//       Actions::together({Actions::jumpTo(0.7f, counter, 25, 2), Actions::fadeIn(0.2f)}),
//       Actions::delay(0.5f),
//       Actions::call({this, &Hud::countCoin}),
//       Actions::removeSelf(),
//   }));
#pragma once

#include <functional>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"
#include "engine/scene/Node.h"

class SpriteFrame;

class Action : public Ref {
 public:
  // Called before the first step, and before each repetition.
  virtual void start(Node* target) {
    target_ = target;
    end_ = End::None;
  }
  // Lets `elapsed` seconds pass. Returns how many of them are left over when the action ends, or a negative
  // number while the action goes on.
  virtual float step(float elapsed) = 0;
  // In a sequence, an instant step runs even after a step that removed the node.
  virtual bool isInstant() const { return false; }
  Node* getTarget() const { return target_.get(); }
  // `awake`: whether the node is in the running scene. Only while awake may an action keep nodes alive.
  virtual void setAwake(bool awake) {}

 protected:
  // Why an action ended early. `Removed`: its node was removed.
  enum class End { None, Removed, Stopped };
  virtual void setEnd(End end) { end_ = end; }
  End getEnd() const { return end_; }
  static void setEnd(Action* action, End end) { action->setEnd(end); }

 private:
  friend class Node;
  void leaveRunner() {
    setAwake(false);
    runner_ = nullptr;
  }
  WeakPtr<Node> target_;
  WeakPtr<Node> runner_;
  End end_ = End::None;
  bool started_ = false;
  unsigned run_ = 0;    // how often runAction has been called with this action
  unsigned frame_ = 0;  // number of the frame in which runAction was last called
  unsigned skippedPass_ = 0;
};

namespace Actions {

Action* sequence(std::vector<Action*> steps);  // null entries are left out
Action* together(std::vector<Action*> steps);
Action* repeat(Action* action, int times);
Action* repeatForever(Action* action);
Action* delay(float seconds);

Action* moveTo(float seconds, const Point& position);
Action* moveBy(float seconds, const Point& way);
Action* jumpTo(float seconds, const Point& position, float height, int jumps);
Action* scaleTo(float seconds, float scale);
Action* scaleTo(float seconds, float scaleX, float scaleY);
Action* rotateTo(float seconds, float degrees);
Action* rotateBy(float seconds, float degrees);
Action* fadeTo(float seconds, uint8_t opacity);
Action* fadeIn(float seconds);  // starts at opacity 0, whatever the node's opacity is
inline Action* fadeOut(float seconds) { return fadeTo(seconds, 0); }
// Shows each frame on a Sprite for `seconds`.
Action* animate(const std::vector<Ptr<SpriteFrame>>& frames, float seconds);
// Makes `action`, a single change such as rotateBy, swing around its end value, less and less, as on a
// spring. `period` is the time for one swing, divided by the action's time. With a period of 4 or more, the
// change only slows down towards the end value.
Action* elasticOut(Action* action, float period);

Action* show(bool visible);
// Calls the callback with the node that runs the action. The action keeps the callback's target alive while
// that node is in the running scene.
Action* call(const Callback<void(Node*)>& callback);
Action* removeSelf();

}  // namespace Actions
