// Numbered popups: a dim layer over the whole window with a title, a text and a row of buttons. Number,
// layout of the buttons, title, text and close button come from a row of the popup table.
#pragma once

#include <functional>
#include <string>

#include "core/TextFormat.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/PopupKind.h"

class Popup;

class PopupDelegate {
 public:
  virtual ~PopupDelegate() = default;
  // The pressed button's tag: 0 the close button, -1 the back key. The listener removes the popup.
  virtual void popupCallback(Popup* popup, int tag) = 0;
};

// Switches the screen that opens it off while it is open, and reports to a listener. Without one it removes
// itself. The screen adds it as a child; no `openAbove`, and no `ctrBtn` around it.
//
// A kind of its own derives from PopupKind, calls an `init` in its own, and adds to the panel.
class Popup : public ButtonWindow {
 public:
  enum Button {
    kOk = 1,
    kYes,
    kNo,
    kForCoupons = 5,
    kForCharms,
    kHarvest,
    kBuyCoupons,
    kEnd,
    kReconnect,
    kRate,
    kLater
  };

  // Opens a question over its screen, and calls `answered` with the pressed button after the popup has gone:
  //
  //   Popup::ask(this, FarewellPopup::create(this, nullptr), [=](int button) {
  //     if (button == kYes) leave(guest);
  //   });
  //
  // Does nothing for null.
  static void ask(Node* screen, Popup* question, const std::function<void(int button)>& answered);

  static Popup* create(BaseDelegate* parent, PopupDelegate* listener, int no);  // null without a row
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, const std::string& title,
            const std::string& text, int type, bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, int type, bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, const std::string& text, int type,
            bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, Sprite* panel, const std::string& title,
            const std::string& text, int type, bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, Sprite* picture, bool exitButton);

  virtual int getNo() const { return no_; }

  void onEnter() override;
  void onExit() override;

 protected:
  using ButtonWindow::init;
  // Its row of the popup table with the text filled; without values the text shows as it stands. A title
  // takes the place of the row's.
  bool initWithRow(BaseDelegate* parent, PopupDelegate* listener, int no,
                   std::initializer_list<TextArg> values, const std::string& title = {});
  Node* panel() const { return body(); }
  Label* textLabel() const { return text_; }  // null without a text

  void end(int tag) override;  // tells the listener
  void releaseScreen();        // gives the screen its controls back

 private:
  int no_ = -1;
  WeakInterface<PopupDelegate> listener_;
  std::function<void(int)> answered_;
  WeakInterface<BaseDelegate> parentScreen_;
  Ptr<Label> text_;
};

// The older kind: opened with `openAbove`, ends as a child screen does. Some of its buttons have other
// numbers.
class PopupOld : public ButtonWindow {
 public:
  enum Button { kOk = 1, kYes, kNo, kForCoupons = 5, kHarvest, kBuyCoupons, kEnd, kReconnect, kRate, kLater };

  static PopupOld* create(int no);
  static PopupOld* create(int no, const std::string& text);
  static PopupOld* create(int no, const std::string& title, const std::string& text);
  bool init(int no);
  bool init(int no, const std::string& text);
  bool init(int no, const std::string& title, const std::string& text);
  bool init(int no, int type, const std::string& title, const std::string& text, bool exitButton);
  virtual int getNo() const { return no_; }
  void onEnter() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  int no_ = -1;
};
