// The base of every screen, and how a screen opens another one over itself and gets it back.
//
// The parent switches itself off with `ctrBtn(false)` and adds the child with a tag. The child ends with
// `BaseLayer::returnBack(this)`; the parent's `restore` reads the child's tag and outcome, switches itself on
// again and removes the child.
#pragma once

#include "engine/scene/Layer.h"

class Action;

// Whatever can be switched off while something is open above it.
class BaseDelegate {
 public:
  virtual ~BaseDelegate() = default;
  virtual void ctrBtn(bool enabled) = 0;
};

class BaseLayer : public ColorLayer, public BaseDelegate {
 public:
  bool init() override;                      // fully transparent
  virtual void restore(BaseLayer* child) {}  // a child screen has ended
  virtual void touch_result(Node* item) {}   // a list of this screen reports the item that was tapped
  void ctrBtn(bool enabled) override {}

  // Tells the child's parent screen that the child has ended. The parent removes it.
  static void returnBack(BaseLayer* child);

  // Sets the scale to a half at once and returns the action that grows the layer to its size.
  Action* enterActionScale();
  // Shrinks the layer, then calls. The caller runs it.
  Action* exitActionScale(const Callback<void()>& callback);
};
