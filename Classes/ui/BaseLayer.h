// The base of all screens. A screen can open a child screen above itself:
//
// The parent calls `openAbove(child, z, tag)`. The child ends itself with `returnBack(this)`. This calls the
// parent's `restore`, which reads the child's tag and result and removes the child.
//
//   bool SeedShop::init() {
//     if (!BaseLayer::init()) return false;
//     ...                   // MyView makes the pieces
//     addControl(menu);     // lists do this by themselves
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
  virtual void touch_result(Node* item) {}   // called with the tapped item of a list

  // Adds a child screen and switches this screen off until the child has ended.
  void openAbove(BaseLayer* child, int z, int tag);
  // Tells the parent screen that the child has ended. The parent must remove the child, which counts as open
  // until then.
  static void returnBack(BaseLayer* child);

  // Adds a menu, list, view or panel that `ctrBtn` switches on and off together with the back key. Pass the
  // screen itself if it handles touches. For a menu item, pass its menu.
  void addControl(Node* control);

  // Sets the scale to a half at once and returns the action that grows the layer to its size.
  Action* enterActionScale();

  void onExit() override;

 protected:
  void switchControls(bool enabled) override;  // switches the back key and all controls

 private:
  static bool canSwitch(Node* control);
  void switchControl(Node* control, bool enabled);
  std::vector<WeakPtr<Node>> switched_;
};
