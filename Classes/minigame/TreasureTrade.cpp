#include "minigame/TreasureTrade.h"

#include <algorithm>
#include <span>

#include "app/GameCenterAdaptor.h"
#include "core/ConfigManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/ui/TableView.h"
#include "minigame/MiniGame.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kTalk = 1801, kTradeText = 1802, kDeclineText = 1803, kChoose = 1804, kTradeQuestion = 1809,
              kDeclineQuestion = 1811, kTitle = 1813;

void fitBody(Node* body, const Size& screen) {
  body->setScale(std::min(1.0f, screen.width / (body->getContentSize().width + 44)));
}

// --- The window where the player chooses an item for a slot

class ItemPicker : public ButtonWindow, public TableViewDataSource {
 public:
  // `current` is the item in the chosen slot, `laid` the items in all slots; -1 for an empty slot.
  static ItemPicker* create(int current, std::span<const int> laid) {
    return make<ItemPicker>(current, laid);
  }
  bool init(int current, std::span<const int> laid) {
    if (!ButtonWindow::init("tr_collection_bg.png", kHalfDim)) return false;
    fitBody(body(), getContentSize());
    current_ = current;
    laid_.assign(laid.begin(), laid.end());
    const auto [w, h] = body()->getContentSize();
    addTitle("tr_popup_title.png", DataManager::text(kChoose));
    addButton(MyView::createMenuItem({.frame = "tr_close"}), {w - 10, h - 5}, kClose);
    DataManager::Instance().runQuery("SELECT no FROM collectionT ORDER BY orderNo", collections_);
    std::erase_if(collections_, [](int no) { return !DataManager::Instance().getCollectionData(no); });
    TableView* list = TableView::create(this, {kRow.width, 370});
    list->setDirection(ScrollDirection::Vertical);
    list->setVerticalFillOrder(TableOrder::TopDown);
    MyView::addChildNode(body(), list, {0, 0}, {(w - kRow.width) / 2, h / 2 - 195});
    addControl(list);
    list->reloadData();
    return true;
  }
  int getItem() const { return chosen_; }  // 0: no item was chosen

  int numberOfCells(TableView*) override { return static_cast<int>(collections_.size()); }
  Size cellSize(TableView*, int) override { return kRow; }
  TableViewCell* cellAtIndex(TableView* table, int index) override {
    TableViewCell* cell = table->dequeueCell();
    if (!cell) cell = TableViewCell::create();
    cell->removeAllChildren();
    const CollectionData* collection = DataManager::Instance().getCollectionData(collections_[index]);
    Sprite* row =
        MyView::createSharedSprite(cell, "tr_collection_in_bg.png", {kRow.width / 2, kRow.height / 2});
    if (Sprite* icon = IconFactory::createCollectionIcon(collections_[index], 1)) {
      FitSprite(icon, 75);
      MyView::addChildNode(row, icon, {64, 80});
    }
    addLine(row,
            {.text = collection->getName(), .anchor = {0, 0.5f}, .position = {128, 132}, .room = {430, 26}});
    Menu* menu = Menu::create();
    row->addChild(menu);
    float x = 173;
    for (int no : collection->getRequiredItemList()) {
      if (no >= 0) MyView::addChildNode(menu, createItem(no), {x, 64});
      x += 113;
    }
    return cell;
  }

 private:
  static constexpr Size kRow{574, 165};
  MenuItem* createItem(int no) {
    const int count =
        ItemInven::Instance().getNum(no) - static_cast<int>(std::count(laid_.begin(), laid_.end(), no));
    MenuItem* item =
        MyView::createMenuItem({.frame = "tr_collection_border"}, {this, [this, no](Node*) {
                                                                     sound(SoundManager::kButton);
                                                                     chosen_ = no;
                                                                     end(no);
                                                                   }});
    const auto [w, h] = item->getContentSize();
    if (Sprite* icon = IconFactory::createItemIcon(no, 1)) {
      if (no == current_) icon->setColor({150, 150, 150});
      if (count < 1 && no != current_) icon->setOpacity(150);
      MyView::addChildNode(item, icon, {w / 2, h / 2 + 6});
    }
    MyView::addChildNode(item, MyView::createNumberWithIconMulti(count, "fonts/numw_16x20.fnt"), {w / 2, 16});
    item->setEnabled(count > 0 && no != current_);
    return item;
  }
  std::vector<int> collections_, laid_;
  int current_ = 0, chosen_ = 0;
};

}  // namespace

TreasureTrade* TreasureTrade::create(const NoteLook& look) { return make<TreasureTrade>(look); }

bool TreasureTrade::init(const NoteLook& look) {
  if (!ButtonWindow::init("tr_event_bg.png", kHalfDim)) return false;
  look_ = look;
  fitBody(body(), getContentSize());
  addTitle("tr_popup_title.png", DataManager::text(kTitle));
  MyView::createSharedSprite(body(), "tr_char.png", {227, 204})->setScale(0.9f);
  Sprite* talk = MyView::createSharedSprite(body(), "tr_event_talk.png", {595, 313});
  const auto [w, h] = talk->getContentSize();
  addLine(talk, {.text = DataManager::text(kTalk),
                 .size = 20,
                 .position = {w / 2 + 12, h / 2},
                 .room = {w - 62, h - 26},
                 .wraps = true});
  readPictureFromRight(talk);
  for (int slot = 0; slot < kSlots; ++slot)
    addButton(MyView::createMenuItem({.frame = "tr_event_collection_bg"}),
              {492 + 115 * static_cast<float>(slot), 164}, kFirstSlot + slot);
  const auto button = [](const char* frame, int textNo) {
    return MyView::createMenuItem({.frame = frame, .text = DataManager::text(textNo), .box = {132, 34}});
  };
  trade_ = addButton(button("tr_trade", kTradeText), {522, 59}, kTrade);
  MyView::levelCaptions({trade_, addButton(button("tr_reject", kDeclineText), {692, 59}, kDecline)});
  trade_->setEnabled(false);
  return true;
}

void TreasureTrade::menuCallback(MenuItem* item) {
  sound(SoundManager::kButton);
  if (item->getTag() == kDecline) return decline();
  if (item->getTag() == kTrade) {
    MiniGameNote::show(this, look_,
                       {.title = DataManager::text(kTradeText),
                        .text = DataManager::text(kTradeQuestion),
                        .asks = true,
                        .agreed = [this] { trade(); }});
    return;
  }
  slot_ = item->getTag() - kFirstSlot;
  openAbove(ItemPicker::create(items_[slot_], items_), 1, kNoTag);
}

void TreasureTrade::restore(BaseLayer* child) {
  const auto* picker = dynamic_cast<ItemPicker*>(child);
  const int item = picker ? picker->getItem() : 0;
  if (picker && item == 0) sound(SoundManager::kButton);
  removeChild(child);
  if (item > 0) lay(slot_, item);
}

void TreasureTrade::lay(int slot, int itemNo) {
  items_[slot] = itemNo;
  const Point place = buttons()->getChildByTag(kFirstSlot + slot)->getPosition();
  buttons()->removeChildByTag(kFirstSlot + slot);
  MenuItem* filled =
      addButton(MyView::createMenuItem({.frame = "tr_event_collection_select"}), place, kFirstSlot + slot);
  const auto [w, h] = filled->getContentSize();
  if (Sprite* icon = IconFactory::createItemIcon(itemNo, 1))
    MyView::addChildNode(filled, icon, {w / 2, h / 2});
  trade_->setEnabled(true);
}

// --- Accepting or declining the trade

bool TreasureTrade::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  sound(SoundManager::kButton);
  decline();
  return true;
}

void TreasureTrade::decline() {
  if (ConfigManager::Instance().isTradeCheckSkip()) return end(kDecline);
  MiniGameNote::show(this, look_,
                     {.title = DataManager::text(kDeclineText),
                      .text = DataManager::text(kDeclineQuestion),
                      .asks = true,
                      .remember = [](bool skip) { ConfigManager::Instance().setTradeCheckSkip(skip); },
                      .agreed = [this] { end(kDecline); }});
}

void TreasureTrade::trade() {
  GameRequest::send({.endpoint = "treasure_trade_reward.php",
                     .fields = {{"item_1", items_[0]}, {"item_2", items_[1]}, {"item_3", items_[2]}},
                     .busy = Busy::PlatformWheel,
                     .needsAnswer = true},
                    Callback<void(int, const Json::Value&)>(this, &TreasureTrade::traded));
}

void TreasureTrade::traded(int result, const Json::Value& answer) {
  constexpr int kDeal = 1;
  if (result != kDeal) return fail();
  for (int item : items_) {
    if (item != kNone) ItemInven::Instance().add(item, -1);
  }
  const Prize prize = readPrize(answer);
  takePrize(prize);
  showPrize(this, look_, prize, [this] { end(kTrade); });
}

void TreasureTrade::fail() {
  GameCenterAdaptor::NetworkErrorPopup(Callback<void()>(this, [this] { end(kDecline); }));
}

// --- An item with a switch

TradeItemToggle* TradeItemToggle::create(int itemNo, const Callback<void(Node*)>& toggled) {
  return make<TradeItemToggle>(itemNo, toggled);
}

bool TradeItemToggle::init(int itemNo, const Callback<void(Node*)>& toggled) {
  Sprite* icon = IconFactory::createItemIcon(itemNo, 1);
  if (!Node::init() || !icon) return false;
  itemNo_ = itemNo;
  const int count = ItemInven::Instance().getNum(itemNo);
  if (count < 1) icon->setOpacity(150);
  ToggleItem* toggle = MyView::createCheckBox("tr_selected_p.png", "tr_selected.png", "",
                                              LabelTypeManager::Instance()->labelType1, nullptr);
  const Size size = icon->getContentSize(), button = toggle->getContentSize();
  const float middle = button.width / 2;
  setContentSize({button.width, button.height + size.height});
  MyView::addChildNode(this, icon, {middle, button.height + size.height / 2});
  MyView::addChildNode(icon, MyView::createNumberWithIconMulti(count, "fonts/numw_16x20.fnt"), {0.5f, 0},
                       {size.width / 2, 20});
  MyView::addChildNode(this, Menu::create({toggle}), {middle, button.height / 2});
  // The longer text decides the size of the letters.
  Label* words = MyView::createSLabel(this, "UNSELECTED", kTextFont, 17, {0.5f, 0.5f},
                                      {middle, button.height / 2}, {button.width - 8, button.height});
  words->setString("SELECTED");
  toggle->setSelectedIndex(1);
  toggle->setCallback({this, [=, this](Node*) {
                         words->setString(toggle->getSelectedIndex() != 0 ? "SELECTED" : "UNSELECTED");
                         toggled(this);
                       }});
  return true;
}
