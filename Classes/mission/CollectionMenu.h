// Lists the collections. A full set can be traded for a reward.
#pragma once

#include <vector>

#include "data/Inven.h"
#include "engine/ui/Menu.h"
#include "ui/PanelWindow.h"
#include "ui/SheetUse.h"

class CollectionData;
class GameUI;

class CollectionMenu : public PanelWindow,
                       public IItemInvenObserver,
                       public TableViewDataSource,
                       public TableViewDelegate {
 public:
  static CollectionMenu* create();
  using PanelWindow::init;
  bool init() override;
  void onEnter() override;
  void onExit() override;
  void onItemInvenUpdate(int no, int count) override;

  int numberOfCells(TableView* table) override { return static_cast<int>(collections_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override {}

 private:
  Node* createRow(const CollectionData& collection);
  void addPiece(Node* row, Menu* menu, int itemNo, const Point& position);
  void trade(int collectionNo);
  void askToBuy(int itemNo);
  void refresh(float elapsed = 0);
  FixedSheet sheet_{"images/collectionmenu.plist"};
  std::vector<int> collections_;
  Ptr<TableView> list_;
  Ptr<GameUI> counters_[3];
};
