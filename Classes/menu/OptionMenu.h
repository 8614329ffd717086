// The options: accounts, language, sound, notifications. Each takes effect at once; the notifications are
// sent to the server when the close button is pressed.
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
  void refresh();  // shows every switch as it stands now
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;
  bool onTouchBegan(Touch* touch) override;  // beside the window: closes it
  void onTouchEnded(Touch* touch) override;

  int numberOfCells(TableView* table) override { return static_cast<int>(rows_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  FixedSheet sheet_{"images/optionmenu.plist"};
  Ptr<TableView> list_;
  std::vector<int> rows_;  // kinds, in their order
};
