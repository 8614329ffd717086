// Sells stored objects of one kind. The player chooses how many.
#pragma once

#include "data/Inven.h"
#include "menu/SellWindow.h"

class FixedObjectSellMenu : public SellWindow, public IObjectInvenObserver {
 public:
  static FixedObjectSellMenu* create(int objectNo);
  bool init(int objectNo);
  void onObjectInvenUpdate(int no, int count) override;
  void onEnter() override;
  void onExit() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  void sell();
  int no_ = 0;
};
