// Three tabs: the state of the restaurant, cooking help among friends, and received presents.
#pragma once

#include <json/value.h>

#include "ui/PanelWindow.h"
#include "ui/SheetUse.h"

class MenuItem;

class InfoMenu : public PanelWindow, public TableViewDataSource, public TableViewDelegate {
 public:
  static InfoMenu* create();
  using PanelWindow::init;
  bool init() override;
  void show(const Json::Value& info);  // shows the answer to get_info.php
  void onEnter() override;
  void onExit() override;

  int numberOfCells(TableView* table) override;
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override {}

 private:
  enum Tab { kState, kCrew, kGifts, kTabs };
  const Json::Value& getList() const;  // the records of the open tab
  void showTab(Tab tab);
  void addTabs();
  void addStates();
  void addCaption(int text, const std::string& value);
  Node* createRow(const Json::Value& record);
  void addPerson(Node* row, const Json::Value& record);
  void addCrew(Node* row, const Json::Value& record);
  void addGift(Node* row, const Json::Value& record);
  void addButton(Node* row, MenuItem* item, const Point& anchor, const Point& position);
  // Withdraws the player's offer to cook at a friend's stove, which has this key and object number.
  void cancelCrew(int key, int objectNo);

  FixedSheet sheet_{"images/infomenu.plist"};
  Json::Value info_;
  int64_t arrived_ = 0;  // when `info_` came
  Tab tab_ = kState;
  Ptr<Node> content_;
  Ptr<TableView> list_;
  float scrolled_[kTabs] = {};
};
