// A base for screens. A screen can open a child screen above itself:
//
// The parent calls `openAbove(child, z, tag)`. The child ends itself with `returnBack(this)`. This calls the
// parent's `restore`, which reads the child's tag and result and removes the child.
//
//   bool SeedShop::init() {
//     if (!BaseLayer::init()) return false;
//     ...                   // make labels and buttons with MyView
//     addControl(menu);     // a ListLayer does this by itself
//     return true;
//   }
//   void SeedShop::onEnter() {
//     BaseLayer::onEnter();
//     ctrBtn(true);         // switches touches and the back key on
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
  virtual void restore(BaseLayer* child) {}  // called when a child screen has ended
  virtual void touch_result(Node* item) {}   // called with the tapped item of a ListLayer

  // Adds a child screen and switches this screen's controls off until the child is removed.
  void openAbove(BaseLayer* child, int z, int tag);
  // Calls the parent's `restore`. If `restore` does not remove the child, the child stays open.
  static void returnBack(BaseLayer* child);

  // Adds a menu, list, view or panel that `ctrBtn` switches on and off together with the back key. Pass the
  // screen itself if it handles touches. For a menu item, pass its menu.
  void addControl(Node* control);

  // Shrinks the layer to half its size, and returns the action that makes the layer grow back.
  Action* enterActionScale();

  void onExit() override;

 protected:
  void switchControls(bool enabled) override;  // switches the back key and all controls on or off

 private:
  static bool canSwitch(Node* control);
  void switchControl(Node* control, bool enabled);
  std::vector<WeakPtr<Node>> switched_;
};
