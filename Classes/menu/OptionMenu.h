// The options: sound, accounts, language and notifications.
#pragma once

#include <vector>

#include "engine/ui/TableView.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class OptionMenu : public ButtonWindow, public TableViewDataSource, public TableViewDelegate {
 public:
  static OptionMenu* create();
  using ButtonWindow::init;
  bool init() override;
  void refresh();
  void onEnter() override;
  void onExit() override;
  bool onTouchBegan(Touch* touch) override;

  int numberOfCells(TableView* table) override { return static_cast<int>(rows_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;

 protected:
  void end(int tag) override;

 private:
  FixedSheet sheet_{"images/optionmenu.plist"};
  Ptr<TableView> list_;
  std::vector<int> rows_;  // places in the table of all options
};
