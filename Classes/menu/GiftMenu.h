// Buys a present for the buddy whom the player is visiting.
#pragma once

#include "menu/CashShop.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class ChargeData;

class GiftMenu : public ButtonWindow, public CashShop {
 public:
  static GiftMenu* create();
  GiftMenu();
  using ButtonWindow::init;
  bool init() override;
  void touch_result(Node* item) override { askToBuy(item->getTag()); }
  void onExit() override;

 private:
  MenuItem* createItem(const ChargeData& charge);
  FixedSheet sheet_{"images/giftmenu.plist"};
};
