// Shows a present that the player has received, with its sender and a message.
#pragma once

#include "data/NotifyManager.h"
#include "popup/WindowPopup.h"
#include "ui/SheetUse.h"

class PopupGiftAccept : public PopupKind<PopupGiftAccept, WindowPopup> {
 public:
  bool init(const GiftNotify& gift);

 private:
  void addSender(const std::string& userId, const std::string& nickname);
  FixedSheet sheet_{"images/giftmenu.plist"};
};
