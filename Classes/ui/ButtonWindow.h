// A window in the middle of the screen whose buttons, and the back key, hand it back to the screen that
// opened it; that screen reads which one it was.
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

  Label* addTitle(const char* plate, const std::string& text, float fontSize);  // over the upper edge
  // Placed within the body, by its centre unless an anchor is given.
  MenuItem* addButton(MenuItem* item, const Point& position, int tag, const Point& anchor = {0.5f, 0.5f});
  MenuItem* addCloseButton();  // over the upper right corner
  // In the middle, with its text to the right; index 1 is ticked.
  ToggleItem* addCheckBox(const std::string& text, float fontSize, float y, int tag);

  // The buttons do nothing in the first half second: the second of two quick taps answers no question and
  // closes no notice unread.
  void ignoreDoubleTap() { ignoresDoubleTap_ = true; }
  void press(MenuItem* item);  // what the buttons call

  // A button: it ends the window unless the window does something of its own with it.
  virtual void menuCallback(MenuItem* item) { end(item->getTag()); }
  virtual void end(int tag);
  // Called in `onEnter`: the window appears a moment later, with its sound.
  void showLate(int sound);

 private:
  Ptr<Node> body_;
  Ptr<Menu> buttons_;
  int selected_ = kBackKey;
  bool isLate_ = false;  // not to be seen yet
  bool isNew_ = false, ignoresDoubleTap_ = false;
};
