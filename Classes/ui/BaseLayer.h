// The base of every screen, and how a screen opens another one over itself and gets it back.
//
// The parent opens the child with `openAbove(child, z, tag)`. The child ends with
// `BaseLayer::returnBack(this)`; the parent's `restore` reads the child's tag and outcome and removes it:
//
//   bool SeedShop::init() {
//     if (!BaseLayer::init()) return false;
//     ...                   // MyView makes the pieces
//     addControl(menu);     // lists do this by themselves
//     return true;
//   }
//   void SeedShop::onEnter() {
//     BaseLayer::onEnter();
//     ctrBtn(true);         // from here on it gets touches and the back key
//   }
//   void SeedShop::touch_result(Node* item) { openAbove(SeedWindow::create(item->getTag()), 1, kSeed); }
//   void SeedShop::restore(BaseLayer* child) {
//     if (child->getTag() != kSeed) return;
//     ...
//     ctrBtn(true);
//     removeChild(child);
//   }
//   bool SeedShop::onKeyReleased(Key key) {
//     if (key != Key::Back) return false;
//     returnBack(this);
//     return true;
//   }
#pragma once

#include <vector>

#include "core/BaseDelegate.h"
#include "engine/scene/Layer.h"

class Action;

class BaseLayer : public ColorLayer, public BaseDelegate {
 public:
  bool init() override;                      // fully transparent
  virtual void restore(BaseLayer* child) {}  // a child screen has ended
  virtual void touch_result(Node* item) {}   // a list of this screen reports the item that was tapped

  // Adds a child screen and switches this one off until the child has ended.
  void openAbove(BaseLayer* child, int z, int tag);
  // Tells the child's parent screen that the child has ended. The parent removes it; one that it leaves there
  // still counts as open.
  static void returnBack(BaseLayer* child);

  // A menu, list, view or panel of this screen that `ctrBtn` switches together with the back key; the screen
  // itself for its own touches. From here on it is as the screen is. Menu items go into a menu first.
  void addControl(Node* control);

  // Sets the scale to a half at once and returns the action that grows the layer to its size.
  Action* enterActionScale();

  void onExit() override;

 protected:
  void switchControls(bool enabled) override;  // the back key and every control

 private:
  static bool canSwitch(Node* control);
  void switchControl(Node* control, bool enabled);
  std::vector<WeakPtr<Node>> switched_;
};
