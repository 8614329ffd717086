// Shows the text of a message board. The board's owner can change the text.
#pragma once

#include <string>

#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "world/FixedObjectMsg.h"

class MessageBoardMenu : public ButtonWindow {
 public:
  // The controls of `screen` are off while the window is open.
  static MessageBoardMenu* create(BaseDelegate* screen, FixedObject* board, bool mayWrite);
  bool init(BaseDelegate* screen, FixedObject* board, bool mayWrite);
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;
  void Trans(Node* sender);

 private:
  enum { kOk = 1, kTranslate, kWrite };
  void menuCallback(MenuItem* item) override;
  void show(const std::string& text);
  void sendDataWriteMsgObject();
  WeakInterface<BaseDelegate> screen_;
  Ptr<FixedObjectMsg> board_;
  Ptr<Label> label_;
};
