#include "mission/CollectionMenu.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "scene/GameUI.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kIcons = 104, kTrades = 142;  // the left and the right column; the pieces lie between them
constexpr float kButton = 79, kTopLine = 118;
constexpr int kTitleText = 54, kTipText = 53;
enum Reward { kXp, kGold, kCoupons, kRewards };

BitmapLabel* createReward(const CollectionData& collection) {
  constexpr const char* kFont = "fonts/numw_16x20.fnt";
  switch (collection.getRewardType()) {
    case kXp:
      return MyView::createNumberWithIconXp(collection.getReward(), kFont);
    case kGold:
      return MyView::createNumberWithIconGold(collection.getReward(), kFont);
    case kCoupons:
      return MyView::createNumberWithIconCoupon(collection.getReward(), kFont);
  }
  return nullptr;
}

}  // namespace

CollectionMenu* CollectionMenu::create() { return make<CollectionMenu>(); }

bool CollectionMenu::init() {
  if (!PanelWindow::init("collectionmenu_topbg.png")) return false;
  addTitle("collectionmenu_title.png", kTitleText);
  const auto [w, h] = getContentSize();
  MyView::addChildNode(
      this,
      LabelSprite::createWithSpriteFrameName("collectionmenu_tip.png", DataManager::uiText(kTipText),
                                             LabelTypeManager::Instance()->labelType5, false, {330, 40}),
      {1, 1}, {std::max(w - 64, 590.0f), h - 69});
  counters_[kGold] = LoginUserGoldGameUI::create();
  counters_[kCoupons] = LoginUserCouponGameUI::create(nullptr);
  counters_[kXp] = LoginUserLevelGameUI::create();
  float x = w - 64;
  for (Reward reward : {kXp, kCoupons, kGold}) {
    MyView::addChildNode(this, counters_[reward], {1, 1}, {x, h - 4});
    x -= counters_[reward]->getContentSize().width + 26;
  }
  DataManager::Instance().runQuery("SELECT no FROM collectionT ORDER BY orderNo", collections_);
  std::erase_if(collections_, [](int no) { return !DataManager::Instance().getCollectionData(no); });
  list_ = addRows(this);
  return true;
}

void CollectionMenu::onEnter() {
  PanelWindow::onEnter();
  ItemInven::Instance().attach(this);
  refresh();
}

void CollectionMenu::onExit() {
  logLine("collectionexit");
  ItemInven::Instance().detach(this);
  PanelWindow::onExit();
}

// A trade changes several items, so the list is redrawn only once, in the next frame.
void CollectionMenu::onItemInvenUpdate(int, int) { scheduleOnce(&CollectionMenu::refresh, 0); }
void CollectionMenu::refresh(float) { list_->refreshVisibleCells(); }
Size CollectionMenu::cellSize(TableView*, int index) { return rowCell(index); }

TableViewCell* CollectionMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  MyView::addChildNode(cell, createRow(*DataManager::Instance().getCollectionData(collections_[index])),
                       {0, 0}, {0, kRowGap});
  return cell;
}

Node* CollectionMenu::createRow(const CollectionData& collection) {
  const Size size = rowSize();
  NineSlice* row = NineSlice::createWithFrame("collectionmenu_itemtable9.png");
  row->setContentSize(size);
  const float trades = size.width - kTrades / 2, step = (size.width - kIcons - kTrades) / 4;
  if (Sprite* icon = IconFactory::createCollectionIcon(collection.getNo(), 1)) {
    FitSprite(icon, 76);
    MyView::addChildNode(row, icon, {kIcons / 2, size.height / 2});
  }
  MyView::createSLabel(row, collection.getName(), kCaptionFont, 20, {0, 0.5f},
                       {kIcons + (step - kButton) / 2, kTopLine}, {3 * step, 28});
  if (BitmapLabel* reward = createReward(collection)) MyView::addChildNode(row, reward, {trades, 80});

  Menu* menu = Menu::create();
  row->addChild(menu, 1);
  const std::vector<int>& pieces = collection.getRequiredItemList();
  float x = kIcons + step / 2;
  for (int no : pieces) {
    addPiece(row, menu, no, {x, 79});
    x += step;
  }
  cFontDefinition* style = LabelTypeManager::Instance()->labelType11;
  MenuItem* trade = MyView::createMenuItem({.normal = "btn_trade.png",
                                            .selected = "btn_trade_pressed.png",
                                            .disabled = "btn_trade_disabled.png",
                                            .text = DataManager::uiText(154),
                                            .style = style},
                                           [this, no = collection.getNo()](Node*) { this->trade(no); });
  trade->setAnchorPoint(0.5f, 0);
  trade->setPosition(trades, 10);
  trade->setEnabled(
      std::all_of(pieces.begin(), pieces.end(), [](int no) { return ItemInven::Instance().getNum(no) > 0; }));
  menu->addChild(trade);

  if (LoginUser::Instance().getLevel() >= collection.getEnabledLevel()) {
    addControl(menu);
    return row;
  }
  menu->setEnabled(false);
  ColorLayer* cover = ColorLayer::create({251, 227, 180, 120}, size.width, size.height);
  row->addChild(cover, 2);
  MyView::createSharedSprite(cover, "menuitem_lock.png", {trades - 32, kTopLine - 4});
  MyView::fitNumber(MyView::createNumber(cover, "fonts/numw_16x20.fnt", {0, 0.5f},
                                         {trades - 14, kTopLine - 4}, "N^%d", collection.getEnabledLevel()),
                    72);
  return row;
}

void CollectionMenu::addPiece(Node* row, Menu* menu, int itemNo, const Point& position) {
  const ItemData* item = DataManager::Instance().getItemData(itemNo);
  if (!item) return;
  const int count = ItemInven::Instance().getNum(itemNo);
  if (Sprite* icon = IconFactory::createItemIcon(itemNo, 0.75f)) {
    icon->setOpacity(count > 0 ? 255 : 64);
    MyView::addChildNode(row, icon, {position.x - 17, position.y});
  }
  MyView::addChildNode(row, MyView::createNumberWithIconMulti(count, "fonts/numw_14x18.fnt"), {1, 0.5f},
                       {position.x + 40, position.y});
  if (item->getCost() > 0)
    menu->addChild(MyView::createCostButton79(CostType::Coupons, item->getCost(),
                                              [=, this](Node*) { askToBuy(itemNo); }, {0.5f, 1},
                                              {position.x, position.y - 29}));
}

void CollectionMenu::trade(int collectionNo) {
  requests::tradeCollection(collectionNo, [self = WeakPtr(this)](int rewardType, int) {
    if (self && rewardType >= 0 && rewardType < kRewards) self->counters_[rewardType]->effect();
  });
  SoundManager::Instance().playSound(SoundManager::kDropHarvest, false);
}

void CollectionMenu::askToBuy(int itemNo) {
  const int price = DataManager::Instance().getItemData(itemNo)->getCost();
  Popup::ask(this, couponQuestion(this, price), [=](int button) {
    if (button != Popup::kYes) return;
    SoundManager::Instance().playSound(SoundManager::kDropHarvest, false);
    requests::buyItem(itemNo);
  });
}
