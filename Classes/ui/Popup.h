// Popups: a title, a text and buttons over the screen. `no` is the number of the popup's row in popupT, if
// there is one.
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
  // `tag` is a Popup::Button, 0 for the close button, or -1 for the back key. The popup stays until
  // the listener removes it.
  virtual void popupCallback(Popup* popup, int tag) = 0;
};

// A popup's panel, just high enough for the text and for a picture of the height `above` it. Without a text
// the panel is large.
Node* popupPanel(const std::string& text, float above = 0);
Label* addPopupText(Node* panel, const std::string& text, float above = 0);

// Show a popup with `ask`, or give it a listener and add it to the screen with `addChild`.
// A popup with a class of its own derives from PopupKind.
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

  // Shows a popup. When a button is pressed, removes the popup and calls `answered`:
  //
  //   Popup::ask(this, FarewellPopup::create(this, nullptr), [=](int button) {
  //     if (button == kYes) leave(guest);
  //   });
  static void ask(Node* screen, Popup* question, const std::function<void(int button)>& answered);

  static Popup* create(BaseDelegate* parent, PopupDelegate* listener, int no);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, const std::string& title,
            const std::string& text, int type, bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, int type, bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, const std::string& text, int type,
            bool exitButton);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, Node* panel, const std::string& title,
            const std::string& text, int type, bool exitButton, float above = 0);
  bool init(BaseDelegate* parent, PopupDelegate* listener, int no, Sprite* picture, bool exitButton);

  virtual int getNo() const { return no_; }

  void onEnter() override;
  void onExit() override;

 protected:
  using ButtonWindow::init;
  // Makes the popup from row `no` of popupT, and fills `values` into the row's text. A `title` that is not
  // empty replaces the row's title. `above` is the height of what the caller adds between title and text.
  bool initWithRow(BaseDelegate* parent, PopupDelegate* listener, int no,
                   std::initializer_list<TextArg> values, const std::string& title = {}, float above = 0);
  Node* panel() const { return body(); }
  Label* textLabel() const { return text_; }  // null without a text

  void end(int tag) override;
  void releaseScreen();  // switches on the controls of the screen below the popup

 private:
  int no_ = -1;
  WeakInterface<PopupDelegate> listener_;
  std::function<void(int)> answered_;
  WeakInterface<BaseDelegate> parentScreen_;
  Ptr<Label> text_;
};

// The older type of popup: a child screen (BaseLayer.h) that is opened with `openAbove`.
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
