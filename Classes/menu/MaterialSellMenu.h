// Sells one kind of material. The player chooses how much.
#pragma once

#include "data/User.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/Scrollbar.h"
#include "ui/SheetUse.h"

class MaterialSellMenu : public ButtonWindow, public ControlBarDelegate, public IMaterialObserver {
 public:
  static MaterialSellMenu* create(int material);
  bool init(int material);
  void ControlBarMoved(int count) override;
  void onMaterialUpdate(int first, int second, int third, int fourth, int volume) override;
  void onEnter() override;
  void onExit() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  enum { kSell = 1 };
  FixedSheet sheet_{"images/sellmenu.plist"};
  int material_ = 0, price_ = 0, held_ = 0, count_ = 0;
  Ptr<BitmapLabel> countLabel_, priceLabel_;
  Ptr<ControlBar> bar_;
  Ptr<MenuItem> sellButton_;
};
