// Warns before a field, cook table or keep table is sold (popups 405 to 407) or stored (408 to 410). The
// player can turn the warnings off for each kind of object.
#pragma once

#include "ui/Popup.h"

class ObjectRemoveWarningPopup : public PopupKind<ObjectRemoveWarningPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int no);
  static bool IsNotSeeAgain(int kind);  // 0 fields, 1 cook tables, 2 keep tables

 private:
  void menuCheckBoxCallback(Node* checkBox);
};
