// A window in the middle of the screen. It ends when a button or the back key is pressed. The parent screen
// then asks `getSelectedMenuItemTag` what was pressed.
//
//   bool SeedWindow::init() {
//     if (!ButtonWindow::init("seed_table.png", kHalfDim)) return false;
//     body()->addChild(...);
//     addCloseButton();
//     addButton(MyView::createMenuItem({.frame = "btn_sow"}), {middle, 58}, kSow);
//     return true;
//   }
#pragma once

#include <string>

#include "engine/graphics/Sprite.h"
#include "engine/ui/Menu.h"
#include "ui/BaseLayer.h"

class Label;

class ButtonWindow : public BaseLayer {
 public:
  enum { kBackKey = -1, kClose = 0 };
  int getSelectedMenuItemTag() const { return selected_; }
  void onEnter() override;
  bool onKeyReleased(Key key) override;
  // After `addControl(this)`, a tap beside the window closes the window.
  bool onTouchBegan(Touch* touch) override { return true; }
  void onTouchEnded(Touch* touch) override;

 protected:
  static constexpr uint8_t kHalfDim = 128;

  using BaseLayer::init;
  // `picture` is a frame of a loaded sheet. `dimming` is the opacity of the dark behind the window.
  bool init(const char* picture, uint8_t dimming, const Point& offset = {});
  bool init(Node* body, uint8_t dimming, const Point& offset = {});
  Node* body() const { return body_; }
  Menu* buttons() const { return buttons_; }

  Label* addTitle(const char* plate, const std::string& text);  // on the upper edge
  MenuItem* addButton(MenuItem* item, const Point& position, int tag, const Point& anchor = {0.5f, 0.5f});
  MenuItem* addCloseButton();
  // `getSelectedIndex` of the returned item is 1 while the box is ticked.
  ToggleItem* addCheckBox(const std::string& text, float fontSize, float y, int tag);

  // Called for a pressed button or check box.
  virtual void menuCallback(MenuItem* item) { end(item->getTag()); }
  virtual void end(int tag);
  // Call this in `onEnter` to show the window a moment later, with a sound.
  void showLate(int sound);

 private:
  Ptr<Node> body_;
  Ptr<Menu> buttons_;
  int selected_ = kBackKey;
};
