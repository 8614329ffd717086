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
  // Called before the first step, and before each repetition. Here an action reads the position, scale or
  // opacity from which it starts.
  virtual void start(Node* target) {
    target_ = target;
    end_ = End::None;
  }
  // Lets `elapsed` seconds pass. Returns how many of them are left over when the action ends, or a negative
  // number while the action goes on.
  virtual float step(float elapsed) = 0;
  // Whether the action takes no time. In a sequence such a step runs even after a step that removed the node.
  virtual bool isInstant() const { return false; }
  Node* getTarget() const { return target_.get(); }
  // Tells the action whether its node is in the running scene; false also when the action has ended. An
  // action may keep other objects alive only while it is awake. Otherwise a node could keep its own parent,
  // and both would stay forever.
  virtual void setAwake(bool awake) {}

 protected:
  // Why an action ended early. When one of its own steps removed the node, the instant steps that come next
  // still run. When the action was stopped, no further step runs.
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
  unsigned run_ = 0;    // counts the calls of runAction
  unsigned frame_ = 0;  // the frame of the last runAction
  unsigned pass_ = 0;   // the action update in which runAction was last called; 0: none
};

namespace Actions {

Action* sequence(std::vector<Action*> steps);  // one after the other; null entries are left out
Action* together(std::vector<Action*> steps);  // all at once; lasts as long as the longest
Action* repeat(Action* action, int times);
Action* repeatForever(Action* action);
Action* delay(float seconds);

Action* moveTo(float seconds, const Point& position);
Action* moveBy(float seconds, const Point& way);  // simultaneous `moveBy` actions add up
Action* jumpTo(float seconds, const Point& position, float height, int jumps);
Action* scaleTo(float seconds, float scale);
Action* scaleTo(float seconds, float scaleX, float scaleY);
Action* rotateTo(float seconds, float degrees);
Action* rotateBy(float seconds, float degrees);
Action* fadeTo(float seconds, uint8_t opacity);
Action* fadeIn(float seconds);  // always from 0
inline Action* fadeOut(float seconds) { return fadeTo(seconds, 0); }
// Shows the frames on a Sprite, each for `seconds`; the sprite keeps the last one.
Action* animate(const std::vector<Ptr<SpriteFrame>>& frames, float seconds);
// Makes a timed action overshoot its end and swing back to it. `period`: one swing as a share of the action's
// time.
Action* elasticOut(Action* action, float period);

Action* show(bool visible);
// Calls the callback with the node that runs the action. The action keeps the callback's target alive while
// that node is in the running scene.
Action* call(const Callback<void(Node*)>& callback);
Action* removeSelf();

}  // namespace Actions
