// Lists all awards with the player's progress and the four medals of each.
#pragma once

#include <vector>

#include "ui/PanelWindow.h"
#include "ui/SheetUse.h"

class AwardMenu : public PanelWindow, public TableViewDataSource, public TableViewDelegate {
 public:
  static AwardMenu* create();
  using PanelWindow::init;
  bool init() override;
  void onEnter() override;

  int numberOfCells(TableView* table) override { return static_cast<int>(awards_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override {}

 private:
  void addPlatformButton();
  FixedSheet sheet_{"images/awardmenu.plist"};
  std::vector<int> awards_;
  Ptr<TableView> list_;
};
