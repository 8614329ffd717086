#include "menu/MarketMenu.h"

#include <algorithm>

#include "core/CustomSuperAnimNode.h"
#include "core/ObjectKinds.h"
#include "core/ServerDefine.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "menu/FixedObjectSellMenu.h"
#include "menu/MarketInfoMenu.h"
#include "menu/PromotionMenu.h"
#include "popup/TextPopups.h"
#include "scene/Game.h"
#include "scene/GameUI.h"
#include "ui/MyView.h"
#include "ui/ValueTable.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"

namespace {

using Kind = ObjectKind;

// What a sub tab shows: the objects of one type (a `Kind`), or one of these categories. kAbilities has all
// types up to kLastAbility.
enum Category {
  kAbilities = Kind::Manager,
  kLastAbility = Kind::Headhunter,
  kNew = 1000,  // high enough that no `Kind` has this number or the next ones
  kExpands,
  kStored,
  kCharges
};
struct MainTab {
  int caption;
  std::vector<int> categories;
};
// The tabs for the farm, then those for the restaurant. Their pictures are numbered in the same order
// (content/pictures/market.txt).
const std::vector<MainTab> kTabs[] = {
    {{246, {kNew}},
     {122, {Kind::FarmPen, Kind::FarmSeed, Kind::FruitTree, Kind::FishingPlace}},
     {124, {Kind::Storage, Kind::Building}},
     {126, {Kind::Landscape, Kind::FarmDecoration, Kind::FarmTile, Kind::Fence}},
     {128, {kExpands}},
     {130, {kStored}},
     {132, {kCharges}}},
    {{246, {kNew}},
     {134, {Kind::MainCookTable, Kind::SideCookTable, Kind::DrinkCookTable}},
     {136, {Kind::KeepTable, Kind::SellTable, Kind::Table, Kind::Chair}},
     {138, {Kind::BottomDecoration, Kind::WallDecoration, Kind::BottomTile, Kind::WallTile}},
     {140, {kAbilities}},
     {142, {kExpands}},
     {144, {kStored}},
     {146, {kCharges}}}};

constexpr float kShelf = 27, kMargin = 33;  // from the side to the list, and to the first card in it
enum ChildTag { kPopupTag, kSellTag, kInfoTag, kPromotionTag };
constexpr int kNewCaption = 246, kFarmExpandText = 8, kStoreExpandText = 9, kCashText = 10, kStoredText = 11;
constexpr int kObjectText = 11;
constexpr int kPollutionPopup = 402, kPromotionText = 6, kNothingStoredText = 504;

std::vector<std::string> limitLines(int category) {
  const auto line = [](int text, int count, int most) {
    return fillText("%s %d/%d", {DataManager::text(text), count, most});
  };
  const LoginUser& player = LoginUser::Instance();
  const AreaStore* store = Game::getInstance() ? Game::getInstance()->getStore() : nullptr;
  if (isOnFarm(category)) return {line(500, player.getPollution(), player.getDisinfection())};
  if (!store) return {};
  if (isCookTable(category)) return {line(501, store->getCookTableCount(), store->getMaxCookTableCountAll())};
  if (!isKeepTable(category)) return {};
  const DataManager& data = DataManager::Instance();
  const int next = data.getPopularDataNextKeepTableLimitPopular(player.getMaxPopular());
  const int more = data.getPopularDataKeepTableLimitNum(next) - store->getMaxKeepTableCountByPopular();
  std::vector<std::string> lines{line(502, store->getKeepTableCount(), store->getMaxKeepTableCountAll())};
  if (more > 0) lines.push_back(fillText(DataManager::text(503), {next, more}));
  return lines;
}

float offsetOf(ptrdiff_t index) { return -MarketProduct::kCardSize.width * static_cast<float>(index); }

std::string caption(int category, int areaType) {
  switch (category) {
    case kNew:
      return DataManager::uiText(kNewCaption);
    case kExpands:
      return DataManager::uiText(areaType == Area::kFarm ? kFarmExpandText : kStoreExpandText);
    case kStored:
      return DataManager::uiText(kStoredText);
    case kCharges:
      return DataManager::uiText(kCashText);
  }
  return DataManager::uiText(category + kObjectText);
}

}  // namespace

MarketMenu* MarketMenu::create() { return make<MarketMenu>(false); }
MarketMenu* MarketMenu::createCashOnly() { return make<MarketMenu>(true); }
MarketMenu::MarketMenu() : CashShop(*this, false) {}

bool MarketMenu::init(bool cashOnly) {
  if (!PanelWindow::init("marketmenu_topbg.png")) return false;
  cashOnly_ = cashOnly;
  if (cashOnly)
    tabs_ = {Tab{static_cast<int>(kTabs[0].size()) - 1}, Tab{static_cast<int>(kTabs[1].size()) - 1}};
  const auto [w, h] = getContentSize();
  NineSlice* shelf = NineSlice::createWithFrame("menu_itemtable9.png");
  shelf->setContentSize({w - 48, 258});
  MyView::addChildNode(panel(), shelf, {0.5f, 0}, {w / 2, 16});

  list_ = TableView::create(this, {w - 2 * kShelf, MarketProduct::kCardSize.height});
  list_->setDirection(ScrollDirection::Horizontal);
  list_->setDelegate(this);
  list_->setPosition(kShelf, 32);
  addChild(list_);
  addControl(list_);

  float x = 34;
  for (GameUI* counter : std::initializer_list<GameUI*>{LoginUserGoldGameUI::create(),
                                                        LoginUserCouponGameUI::create(nullptr)}) {
    MyView::addChildNode(this, counter, {0, 0.5f}, {x, h - 31});
    x += counter->getContentSize().width + 26;
  }
  if (PromotionMenu::isEnabled()) addPromotionButton(x - 14);
  return true;
}

void MarketMenu::addPromotionButton(float left) {
  const PromotionData* text = DataManager::Instance().getPromotionData(kPromotionText);
  MenuItem* item =
      MyView::createMenuItem({.normal = "promotion_btn_event.png",
                              .selected = "promotion_btn_event_p.png",
                              .text = text ? text->getText() : "",
                              .box = {62, 25}},
                             [this](Node*) { openAbove(PromotionMenu::create(), 1, kPromotionTag); });
  item->setAnchorPoint(0, 0.5f);
  item->setPosition(left, getContentSize().height - 31);
  Menu* menu = Menu::create({item});
  addChild(menu);
  addControl(menu);
}

// --- Tabs

void MarketMenu::setAreaType(int type) {
  areaType_ = type == Area::kStore ? Area::kStore : Area::kFarm;
  if (isRunning()) show(tabs_[areaType_]);
}

void MarketMenu::show(const Tab& tab) {
  tabs_[areaType_] = tab;
  subs_[{areaType_, tab.main}] = tab.sub;
  touched_.reset();
  const int category = kTabs[areaType_][tab.main].categories[tab.sub];
  offsets_[shown_] = list_->getContentOffset().x;
  shown_ = {areaType_, category};
  load(category);
  showTabs();
  showDescription(category);
  list_->reloadData();
  if (category != kExpands) return scrollTo(offsets_[shown_]);
  const auto next =
      std::find_if(products_.begin(), products_.end(), [](const auto& p) { return !p.getState().completed; });
  scrollTo(offsetOf(next - products_.begin() - 1));
}

void MarketMenu::switchTo(int category, int no) {
  const std::vector<MainTab>& tabs = kTabs[areaType_];
  for (size_t main = 0; main < tabs.size(); ++main) {
    const std::vector<int>& subs = tabs[main].categories;
    const auto found = std::find(subs.begin(), subs.end(), category);
    if (found == subs.end()) continue;
    focused_ = no;
    show({static_cast<int>(main), static_cast<int>(found - subs.begin())});
    const auto wanted =
        std::find_if(products_.begin(), products_.end(), [=](const auto& p) { return p.no == no; });
    if (wanted == products_.end()) return scrollTo(0);
    const float besides = (list_->getViewSize().width - MarketProduct::kCardSize.width) / 2;
    return scrollTo(offsetOf(wanted - products_.begin()) + besides);
  }
}

void MarketMenu::switchToFixedObjectType(int type) {
  switchTo(type >= kAbilities && type <= kLastAbility ? static_cast<int>(kAbilities) : type);
}

void MarketMenu::switchToFixedObjectNo(int no) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(no);
  if (!object) return;
  const int type = object->getType();
  switchTo(type >= kAbilities && type <= kLastAbility ? static_cast<int>(kAbilities) : type, no);
}

// Shows the next size of the area in place of size `no`, because sizes can only be bought in order. If the
// area can't grow any more, shows size `no`.
void MarketMenu::switchToAreaExpand(int no) {
  const DataManager& data = DataManager::Instance();
  if (const AreaExpandData* wanted = data.getAreaExpandData(no)) {
    const int reached = LoginUser::Instance().getAreaExpandLevel(wanted->getType());
    if (const AreaExpandData* next = data.getAreaExpandDataByLevel(wanted->getType(), reached + 1))
      no = next->getNo();
  }
  switchTo(kExpands, no);
}
void MarketMenu::switchToCharge() { switchTo(kCharges); }

void MarketMenu::addTab(Menu* menu, MenuItem* item, const Tab& tab, const Point& anchor,
                        const Point& position) {
  item->setCallback([=, this](Node*) {
    SoundManager::Instance().playSound(SoundManager::kButton, false);
    focused_ = 0;
    show(tab);
  });
  item->setAnchorPoint(anchor);
  item->setPosition(position);
  menu->addChild(item);
}

void MarketMenu::showTabs() {
  const Size size = panel()->getContentSize();
  const Tab& shown = tabs_[areaType_];
  const std::vector<MainTab>& tabs = kTabs[areaType_];
  if (tabLayer_) panel()->removeChild(tabLayer_);
  Menu* menu = Menu::create();
  const auto pictures = [](const std::string& name, bool selected) {
    return std::pair(name + (selected ? "_p.png" : ".png"), name + "_p.png");
  };
  const int count = static_cast<int>(tabs.size());
  std::vector<MenuItem*> row;
  for (int main = cashOnly_ ? count - 1 : 0; main < count; ++main) {
    const auto [normal, pressed] =
        pictures(fillText("marketmenu_toggle_%d_%d", {areaType_, main}), main == shown.main);
    row.push_back(MyView::createMenuItem({.normal = normal.c_str(),
                                          .selected = pressed.c_str(),
                                          .text = DataManager::uiText(tabs[main].caption),
                                          .box = {62, 23}}));
    addTab(menu, row.back(), {main, subs_[{areaType_, main}]}, {1, 0},
           {size.width - 24 - 75.0f * static_cast<float>(count - 1 - main), size.height - 7});
  }
  MyView::levelCaptions(row);
  for (int sub = 0; sub < static_cast<int>(tabs[shown.main].categories.size()); ++sub) {
    const auto [normal, pressed] =
        pictures(fillText("marketmenu_subtoggle_%d_%d_%d", {areaType_, shown.main, sub}), sub == shown.sub);
    addTab(menu, MyView::createMenuItem({.normal = normal.c_str(), .selected = pressed.c_str()}),
           {shown.main, sub}, {0, 0}, {kMargin + 84.0f * static_cast<float>(sub), size.height - 75});
  }
  tabLayer_ = Node::create();
  tabLayer_->setContentSize(size);
  tabLayer_->addChild(menu);
  panel()->addChild(tabLayer_);
  addControl(menu);
}

void MarketMenu::showDescription(int category) {
  if (description_) removeChild(description_);
  description_ = Node::create();
  description_->setContentSize(getContentSize());
  addChild(description_);
  const float right = getContentSize().width - kMargin;
  constexpr Size kTitle{181, 26};
  LabelSprite* title = LabelSprite::createWithSpriteFrameName(
      nullptr, caption(category, areaType_), LabelTypeManager::Instance()->labelType1, true, kTitle);
  title->setLabelAnchorPoint({1, 0.5f});
  title->setLabelPosition({kTitle.width, kTitle.height / 2});
  const std::vector<std::string> lines = limitLines(category);
  float y = 319 + 10 * static_cast<float>(lines.size());
  MyView::addChildNode(description_, title, {1, 0.5f}, {right, y});
  for (const std::string& line : lines) {
    y -= 19;
    MyView::createSLabel(description_, line, kTextFont, 15, {1, 0.5f}, {right, y - 4});
  }
  if (category == kStored && products_.empty()) {
    MyView::createMLabel(description_, DataManager::text(kNothingStoredText), {560, 0}, HAlign::Center,
                         kTextFont, 20, kCentre, {getContentSize().width / 2, 154}, {560, 120})
        ->setTextColor(kRust);
  }
}

// --- The list

void MarketMenu::load(int category) {
  products_.clear();
  const DataManager& data = DataManager::Instance();
  std::vector<int> numbers;
  MarketProduct::Type type = MarketProduct::kObject;
  const ServerDefine& server = ServerDefine::Instance();
  switch (category) {
    case kNew:
      data.runQuery(
          "SELECT no FROM fixedObjectT WHERE markType=1 AND isDelete=0 AND groupType=? ORDER BY marketOrder",
          numbers, {areaType_});
      break;
    case kExpands:
      type = MarketProduct::kExpand;
      data.runQuery("SELECT no FROM expandT WHERE type=? ORDER BY no", numbers, {areaType_});
      break;
    case kStored:
      for (const auto& [no, count] : ObjectInven::Instance().getAll()) {
        if (data.getFixedObjData(no)) products_.push_back({MarketProduct::kStoredObject, no, count});
      }
      return;
    case kCharges:
      type = MarketProduct::kCharge;
      if (server.getIsTnkAdEnabled()) products_.push_back({MarketProduct::kOfferWall});
      if (server.getIsTapJoyAdEnabled()) products_.push_back({MarketProduct::kOfferWall});
      if (!server.getIsBuyCouponEnabled()) return;
      data.runQuery("SELECT no FROM chargeT WHERE isDelete=0 AND isBonus=? ORDER BY type DESC, no", numbers,
                    {SaleMarketManager::Instance().isOpen()});
      dropUnsold(numbers);
      break;
    default:
      data.runQuery(
          "SELECT no FROM fixedObjectT WHERE type BETWEEN ? AND ? AND isDelete=0 ORDER BY marketOrder",
          numbers, {category, category == kAbilities ? static_cast<int>(kLastAbility) : category});
  }
  for (int no : numbers) {
    const bool isKnown = type == MarketProduct::kObject   ? data.getFixedObjData(no) != nullptr
                         : type == MarketProduct::kExpand ? data.getAreaExpandData(no) != nullptr
                                                          : true;
    if (isKnown) products_.push_back({type, no});
  }
}

void MarketMenu::onObjectInvenUpdate(int, int) {
  if (shown_.second == kStored) scheduleOnce(&MarketMenu::reloadStored, 0);
}
void MarketMenu::reloadStored(float) {
  if (shown_.second != kStored) return;
  const float offset = list_->getContentOffset().x;
  load(kStored);
  showDescription(kStored);
  list_->reloadData();
  scrollTo(offset);
}

void MarketMenu::scrollTo(float offset) {
  const float inRange = std::clamp(offset, list_->getMinOffset().x, 0.0f);
  list_->setContentOffset({inRange, list_->getContentOffset().y});
}

TableViewCell* MarketMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  const MarketProduct& product = products_[index];
  Sprite* card = product.createCard();
  if (!card) return cell;
  MyView::addChildNode(cell, card, {0, 0}, {0, 0});
  if (focused_ && product.no == focused_) {
    if (auto* arrow = CustomSuperAnimNode::create("arrow_ani.sam")) {
      MyView::addChildNode(card, arrow, {0.5f, 0}, {MarketProduct::kCardSize.width / 2, 172});
      arrow->Play();
    }
  }
  if (touched_ && touched_->type == MarketProduct::kStoredObject && touched_->no == product.no)
    addActions(card);
  return cell;
}

void MarketMenu::addActions(Node* card) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(touched_->no);
  Sprite* table = MyView::createSharedSprite(card, "marketmenu_itempoptable.png", {0.5f, 0},
                                             {MarketProduct::kCardSize.width / 2, 12});
  const auto [w, h] = table->getContentSize();
  Menu* menu = Menu::create();
  table->addChild(menu);
  addControl(menu);
  const auto add = [&, this](const char* picture, int text, float y, const std::function<void()>& act) {
    MenuItem* item = MyView::createMenuItem({.normal = picture,
                                             .text = DataManager::uiText(text),
                                             .style = LabelTypeManager::Instance()->labelType11},
                                            [=](Node*) { act(); });
    item->setPosition(w / 2, y);
    menu->addChild(item);
    return item;
  };
  const bool sells = object->getIsSellEnable();
  add("marketmenu_btn_edit.png", 120, sells ? h - 52 : h / 2, [this] {
    chosen_ = touched_;
    returnBack(this);
  });
  if (!sells) return;
  MenuItem* sell = add("marketmenu_btn_sell.png", 121, h - 110, [this, no = object->getNo()] {
    touched_.reset();
    list_->refreshVisibleCells();
    openAbove(FixedObjectSellMenu::create(no), 1, kSellTag);
  });
  MyView::addChildNode(sell, GoldMenuItemValueTable::create(object->getSellCostGold()),
                       {sell->getContentSize().width / 2 + 8, -20});
}

void MarketMenu::tableCellTouched(TableView*, TableViewCell* cell) {
  const int index = cell->getIndex();
  if (index < 0 || index >= numberOfCells(list_)) return;
  focused_ = 0;
  touched_ = products_[index];
  list_->refreshVisibleCells();
  switch (touched_->type) {
    case MarketProduct::kObject:
    case MarketProduct::kExpand:
      SoundManager::Instance().playSound(SoundManager::kButton, false);
      return openAbove(MarketInfoMenu::create(*touched_), 1, kInfoTag);
    case MarketProduct::kCharge:
      return askToBuy(touched_->no);
    case MarketProduct::kStoredObject:
    case MarketProduct::kOfferWall:
      return;
  }
}

// --- Buying

void MarketMenu::restore(BaseLayer* child) {
  const auto* info = dynamic_cast<MarketInfoMenu*>(child);
  const bool buys = info && info->getSelectedMenuItemTag() == MarketInfoMenu::kBuy;
  removeChild(child);
  ctrBtn(true);
  if (!buys || !touched_) return;
  SoundManager::Instance().playSound(SoundManager::kButton, false);
  buy(*touched_);
}

// Closes the market if the price and the farm's pollution allow the purchase. Then `endMarket` in
// scene/Windows.cpp buys the larger area, or lets the player place the object.
void MarketMenu::buy(const MarketProduct& product) {
  const DataManager& data = DataManager::Instance();
  const FixedObjData* object =
      product.type == MarketProduct::kObject ? data.getFixedObjData(product.no) : nullptr;
  const AreaExpandData* expand = object ? nullptr : data.getAreaExpandData(product.no);
  if (!object && !expand) return;
  const int costType = object ? object->getCostType() : expand->getCostType();
  const int cost = object ? object->getCost() : expand->getCost();
  if (LoginUser::Instance().getCost(costType) < cost) return addChild(lackPopup(this, costType));
  const Area* farm = Game::getInstance()->getFarm();
  if (object && object->getPollution() > 0 &&
      farm->getPollution() + object->getPollution() > farm->getPurify())
    return openAbove(PopupOld::create(kPollutionPopup), 1, kPopupTag);
  chosen_ = product;
  returnBack(this);
}

// --- Opening and closing

void MarketMenu::onEnter() {
  PanelWindow::onEnter();
  ObjectInven::Instance().attach(this);
  chosen_.reset();
  show(tabs_[areaType_]);
}

void MarketMenu::onExit() {
  logLine("marketmenuexit");
  focused_ = 0;
  ObjectInven::Instance().detach(this);
  PanelWindow::onExit();
}

void MarketMenu::close() {
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  chosen_.reset();
  returnBack(this);
}
