// The market: objects and larger areas to buy, stored objects, and products for real money.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "data/Inven.h"
#include "engine/ui/Menu.h"
#include "menu/CashShop.h"
#include "menu/MarketProduct.h"
#include "ui/PanelWindow.h"
#include "ui/SheetUse.h"

class MarketMenu : public PanelWindow,
                   public CashShop,
                   public IObjectInvenObserver,
                   public TableViewDataSource,
                   public TableViewDelegate {
 public:
  static MarketMenu* create();
  static MarketMenu* createCashOnly();
  MarketMenu();
  using PanelWindow::init;
  bool init(bool cashOnly);

  void setAreaType(int type);
  void switchToFixedObjectType(int type);
  void switchToFixedObjectNo(int no);
  void switchToAreaExpand(int no);
  void switchToCharge();
  // The product that the player has chosen to place or buy; null if there is none.
  const MarketProduct* getSelectedListItem() const { return chosen_ ? &*chosen_ : nullptr; }

  void onEnter() override;
  void onExit() override;
  void restore(BaseLayer* child) override;
  void onObjectInvenUpdate(int no, int count) override;

  int numberOfCells(TableView* table) override { return static_cast<int>(products_.size()); }
  Size cellSize(TableView* table, int index) override { return MarketProduct::kCardSize; }
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;

 protected:
  void close() override;

 private:
  struct Tab {
    int main = 0, sub = 0;
  };
  void switchTo(int category, int no = 0);
  void show(const Tab& tab);
  void showTabs();
  void addTab(Menu* menu, MenuItem* item, const Tab& tab, const Point& anchor, const Point& position);
  void showDescription(int category);
  void load(int category);
  void reloadStored(float elapsed);
  void scrollTo(float offset);
  void addActions(Node* card);
  void buy(const MarketProduct& product);

  void addPromotionButton(float left);
  FixedSheet arrow_{"aniImage/ui/arrow_ani.plist"};
  FixedSheet promotion_{"images/promotion/promotion.plist"};
  bool cashOnly_ = false;
  int areaType_ = 0;
  std::array<Tab, 2> tabs_;                  // the last open tab of each area
  std::map<std::pair<int, int>, int> subs_;  // the last open sub tab, by area and main tab
  std::vector<MarketProduct> products_;
  std::optional<MarketProduct> touched_, chosen_;
  int focused_ = 0;            // the number of the product that an arrow marks
  std::pair<int, int> shown_;  // the area and the category that the list shows
  std::map<std::pair<int, int>, float> offsets_;
  Ptr<Node> tabLayer_, description_;
  Ptr<TableView> list_;
};
