// The market: everything that can be built, the next pieces of land, what lies in the inventory, and what is
// paid with money. The scene keeps it; what was chosen in it is read when it ends.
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
  static MarketMenu* createCashOnly();  // for a buddy's restaurant
  MarketMenu();
  using PanelWindow::init;
  bool init(bool cashOnly);

  void setAreaType(int type);
  void switchToFixedObjectType(int type);
  void switchToFixedObjectNo(int no);
  void switchToAreaExpand(int no);
  void switchToCharge();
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
  std::array<Tab, 2> tabs_;                  // by area: the one shown last
  std::map<std::pair<int, int>, int> subs_;  // by area and main tab: the sub tab shown there last
  std::vector<MarketProduct> products_;
  std::optional<MarketProduct> touched_, chosen_;
  int focused_ = 0;                               // the number of the card with the arrow
  std::pair<int, int> shown_;                     // area and category
  std::map<std::pair<int, int>, float> offsets_;  // of each list, where it was left
  Ptr<Node> tabLayer_, description_;
  Ptr<TableView> list_;
};
