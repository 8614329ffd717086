// The row of friends at the foot of the screen. A tap on a friend starts a visit.
#pragma once

#include <vector>

#include "data/BuddyManager.h"
#include "data/User.h"
#include "engine/ui/Menu.h"
#include "ui/ListLayer.h"

class Game;

class BuddyMenu : public BaseLayer,
                  public IBuddyListObserver,
                  public ICrewObserver,
                  public TableViewDataSource,
                  public TableViewExDelegate {
 public:
  static BuddyMenu* create(Game* game);
  ~BuddyMenu() override;
  using BaseLayer::init;
  bool init(Game* game);
  void open();
  void close();
  bool isOpen() const { return open_; }

  void onBuddyListUpdate(const BuddyList& added, const BuddyList& removed) override { load(); }
  void onCrewUpdate(int count, int max) override { list_->refreshVisibleCells(); }
  void onEnter() override;
  void onExit() override;
  bool onTouchBegan(Touch* touch) override;

  int numberOfCells(TableView* table) override;
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;
  void tableViewExTouchBegan(TableView* table) override;
  void tableViewExTouchEnded(TableView* table) override;

 private:
  void load();
  bool refuseGuest();
  void showSocialPage();
  WeakPtr<Game> game_;
  std::vector<Ptr<BuddyInfo>> buddies_;
  int places_ = 0;  // how many friends the row shows without scrolling
  bool open_ = false;
  Ptr<TableViewEx> list_;
  Ptr<Menu> social_;
};
