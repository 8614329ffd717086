#include "menu/SaleMarketMenu.h"

#include "core/ServerDefine.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "menu/MarketProduct.h"
#include "ui/MyView.h"

namespace {
constexpr int kTitleText = 234, kTimeText = 233;
constexpr float kShelf = 27, kMargin = 33;  // from the side to the list, and to the first card in it
}  // namespace

SaleMarketMenu* SaleMarketMenu::create() { return make<SaleMarketMenu>(); }
SaleMarketMenu::SaleMarketMenu() : CashShop(*this, false) {}

bool SaleMarketMenu::init() {
  if (!PanelWindow::init("salemarketmenu_topbg.png")) return false;
  const float w = panel()->getContentSize().width;
  MyView::addChildNode(
      this,
      LabelSprite::createWithSpriteFrameName(nullptr, DataManager::uiText(kTitleText),
                                             LabelTypeManager::Instance()->labelType0, true, {300, 44}),
      {w / 2, getContentSize().height - 34});
  NineSlice* shelf = NineSlice::createWithFrame("menu_itemtable9.png");
  shelf->setContentSize({w - 48, 258});
  MyView::addChildNode(panel(), shelf, {0.5f, 0}, {w / 2, 16});
  MyView::createSharedSprite(panel(), "salemarketmenu_toggle_0_p.png", {0, 0}, {kMargin, kPanelHeight - 75});

  LabelSprite* clock =
      LabelSprite::createWithSpriteFrameName("salemarketmenu_timetable.png", DataManager::uiText(kTimeText),
                                             LabelTypeManager::Instance()->labelType2, false, {77, 24});
  clock->setLabelPosition({77, 17});
  MyView::addChildNode(panel(), clock, {1, 0.5f}, {w - kMargin, kPanelHeight - 44});
  const Size size = clock->getContentSize();
  time_ = MyView::createTime(SaleMarketManager::Instance().getRemainTimeSec(), "fonts/numb_10x14.fnt");
  MyView::addChildNode(clock, time_, {1, 0.5f}, {size.width - 16, size.height / 2});
  schedule(&SaleMarketMenu::showTime, 0.1f);

  if (ServerDefine::Instance().getIsBuyCouponEnabled())
    DataManager::Instance().runQuery(
        "SELECT no FROM chargeT WHERE isDelete=0 AND isBonus=1 ORDER BY type DESC, no", charges_);
  dropUnsold(charges_);
  TableView* list = TableView::create(this, {w - 2 * kShelf, MarketProduct::kCardSize.height});
  list->setDirection(ScrollDirection::Horizontal);
  list->setDelegate(this);
  list->setPosition(kShelf, 32);
  addChild(list);
  addControl(list);
  list->reloadData();
  return true;
}

void SaleMarketMenu::showTime(float) {
  MyView::updateTime(time_, SaleMarketManager::Instance().getRemainTimeSec());
}

Size SaleMarketMenu::cellSize(TableView*, int) { return MarketProduct::kCardSize; }

TableViewCell* SaleMarketMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  const int no = charges_[index];
  if (Sprite* card = card::createCharge(no, "salemarketmenu_bonustable.png")) {
    card::addMark(card, DataManager::Instance().getChargeData(no)->getMarkType());
    MyView::addChildNode(cell, card, {0, 0}, {0, 0});
  }
  return cell;
}

void SaleMarketMenu::tableCellTouched(TableView* table, TableViewCell* cell) {
  const int index = cell->getIndex();
  if (index >= 0 && index < numberOfCells(table)) askToBuy(charges_[index]);
}

void SaleMarketMenu::onExit() {
  logLine("salemarketexit");
  PanelWindow::onExit();
}
