// The shop for a sale: for a limited time, products for real money come with a bonus.
#pragma once

#include <vector>

#include "menu/CashShop.h"
#include "ui/PanelWindow.h"
#include "ui/SheetUse.h"

class BitmapLabel;

class SaleMarketMenu : public PanelWindow,
                       public CashShop,
                       public TableViewDataSource,
                       public TableViewDelegate {
 public:
  static SaleMarketMenu* create();
  SaleMarketMenu();
  using PanelWindow::init;
  bool init() override;
  void onExit() override;

  int numberOfCells(TableView* table) override { return static_cast<int>(charges_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;

 private:
  void showTime(float elapsed);
  FixedSheet sheet_{"images/salemarketmenu.plist"};
  std::vector<int> charges_;
  Ptr<BitmapLabel> time_;
};
