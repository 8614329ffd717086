// Sells one kind of material. The player chooses how much.
#pragma once

#include "data/User.h"
#include "menu/SellWindow.h"
#include "ui/SheetUse.h"

class MaterialSellMenu : public SellWindow, public IMaterialObserver {
 public:
  static MaterialSellMenu* create(int material);
  bool init(int material);
  void onMaterialUpdate(int first, int second, int third, int fourth, int volume) override;
  void onEnter() override;
  void onExit() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  FixedSheet sheet_{"images/sellmenu.plist"};
  int material_ = 0;
};
