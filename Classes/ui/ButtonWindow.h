// A window in the middle of the screen that ends when a button or the back key is pressed. The screen that
// opened the window then reads which of them it was.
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
  // With `addControl(this)` a tap beside the window closes it.
  bool onTouchBegan(Touch* touch) override { return true; }
  void onTouchEnded(Touch* touch) override;

 protected:
  static constexpr uint8_t kHalfDim = 128;

  using BaseLayer::init;
  // The picture is the window's body; false when no loaded sheet holds it.
  bool init(const char* picture, uint8_t dimming, const Point& offset = {});
  bool init(Node* body, uint8_t dimming, const Point& offset = {});
  Node* body() const { return body_; }
  Menu* buttons() const { return buttons_; }

  Label* addTitle(const char* plate, const std::string& text, float fontSize);  // on the upper edge
  // Adds a button to the body. `position` is the button's centre, unless another anchor is given.
  MenuItem* addButton(MenuItem* item, const Point& position, int tag, const Point& anchor = {0.5f, 0.5f});
  MenuItem* addCloseButton();  // on the upper right corner
  // Adds a check box with its text to the right. Its index is 1 when it is ticked.
  ToggleItem* addCheckBox(const std::string& text, float fontSize, float y, int tag);

  // Ignores the buttons in the first half second, so that the second of two quick taps does not press one of
  // them.
  void ignoreDoubleTap() { ignoresDoubleTap_ = true; }
  void press(MenuItem* item);  // called by the buttons

  // Called for a pressed button. Ends the window, unless a derived class does something else.
  virtual void menuCallback(MenuItem* item) { end(item->getTag()); }
  virtual void end(int tag);
  // Call this in `onEnter` to show the window a moment later, with a sound.
  void showLate(int sound);

 private:
  Ptr<Node> body_;
  Ptr<Menu> buttons_;
  int selected_ = kBackKey;
  bool isLate_ = false;  // the window is not visible yet
  bool isNew_ = false, ignoresDoubleTap_ = false;
};
