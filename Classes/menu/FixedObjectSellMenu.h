// Sells stored objects of one kind. The player chooses how many.
#pragma once

#include "data/Inven.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/Scrollbar.h"

class FixedObjectSellMenu : public ButtonWindow, public ControlBarDelegate, public IObjectInvenObserver {
 public:
  static FixedObjectSellMenu* create(int objectNo);
  bool init(int objectNo);
  void ControlBarMoved(int count) override;
  void onObjectInvenUpdate(int no, int count) override;
  void onEnter() override;
  void onExit() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  enum { kSell = 1 };
  void sell();
  int no_ = 0, price_ = 0, held_ = 0, count_ = 0;
  Ptr<BitmapLabel> countLabel_, priceLabel_;
  Ptr<ControlBar> bar_;
  Ptr<MenuItem> sellButton_;
};
