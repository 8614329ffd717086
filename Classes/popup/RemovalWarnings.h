// Warns before a field, stove or buffet is sold (popups 405 to 407) or stored (408 to 410).
#pragma once

#include "ui/Popup.h"

class ObjectRemoveWarningPopup : public PopupKind<ObjectRemoveWarningPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int no);
  // Whether the player has turned off the warnings for a kind: 0 fields, 1 stoves, 2 buffets.
  static bool IsNotSeeAgain(int kind);

 private:
  void menuCheckBoxCallback(Node* checkBox);
};
