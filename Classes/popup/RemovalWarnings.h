// Warns before a field, cook table or keep table is sold (405 to 407) or put away (408 to 410). A tick in its
// box ends the warnings of that kind of object for good.
#pragma once

#include "ui/Popup.h"

class ObjectRemoveWarningPopup : public PopupKind<ObjectRemoveWarningPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int no);
  static bool IsNotSeeAgain(int kind);  // 0 fields, 1 cook tables, 2 keep tables

 private:
  void menuCheckBoxCallback(Node* checkBox);
};
