// A base for screens. A screen opens a child screen with `openAbove`. The child ends with `returnBack`, which
// calls the parent's `restore`. There the parent reads the child's result and removes the child.
//
//   bool SeedShop::init() {
//     if (!BaseLayer::init()) return false;
//     ...                   // make labels with MyView, and a ListLayer that shows the seeds
//     addControl(list);
//     return true;
//   }
//   void SeedShop::onEnter() {
//     BaseLayer::onEnter();
//     ctrBtn(true);         // switches touches and the back key on
//   }
//   void SeedShop::touch_result(Node* item) {  // the player has tapped a seed in the list
//     openAbove(SeedWindow::create(item->getTag()), 1, kSeed);
//   }
//   void SeedShop::restore(BaseLayer* child) {
//     if (child->getTag() != kSeed) return;
//     ...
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
  bool init() override;  // makes the layer black and fully transparent
  virtual void restore(BaseLayer* child) {}
  virtual void touch_result(Node* item) {}  // called with the tapped item of a ListLayer

  // Adds a child screen and switches this screen's controls off until the child is removed.
  void openAbove(BaseLayer* child, int z, int tag);
  static void returnBack(BaseLayer* child);

  // Lets `ctrBtn` switch a menu, list, view or panel on and off. Pass `this` if the screen itself
  // handles touches.
  void addControl(Node* control);

  // Shrinks the layer to half its size. The returned action makes the layer grow back.
  Action* enterActionScale();

  void onExit() override;

 protected:
  void switchControls(bool enabled) override;

 private:
  static bool canSwitch(Node* control);
  void switchControl(Node* control, bool enabled);
  std::vector<WeakPtr<Node>> switched_;
};
