#include "minigame/EggCatalogue.h"

#include <algorithm>

#include "core/Rules.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr Size kTile{70, 75};
constexpr float kArrow = 26, kLongest = 3 * kTile.width;
constexpr int kTitle = 29, kHint = 30;

Sprite* createTile(const Prize& prize) {
  Sprite* tile = Sprite::createWithFrame("gacha_rewardinfo_itemtable.png");
  if (!tile) return nullptr;
  const auto [w, h] = tile->getContentSize();
  const bool isObject = prize.kind == Prize::kObject;
  if (Node* picture = createPrizePicture(prize, "gacha_reward_")) {
    picture->setScale(isObject ? 0.5f : 0.33f);
    MyView::addChildNode(tile, picture, {w / 2, h / 2 + (isObject ? 0.0f : 6.0f)});
  }
  if (!isObject) {
    BitmapLabel* amount = MyView::createNumber(prize.amount, "fonts/numw_14x18.fnt", true);
    MyView::fitNumber(amount, w - 8);
    amount->setScale(std::min(0.75f, amount->getScaleX()));
    MyView::addChildNode(tile, amount, {w / 2, 13});
  }
  return tile;
}
}  // namespace

EggCatalogue* EggCatalogue::create(const std::function<void(const Prize&)>& tapped) {
  return make<EggCatalogue>(tapped);
}

bool EggCatalogue::init(const std::function<void(const Prize&)>& tapped) {
  if (!BaseLayer::init()) return false;
  tapped_ = tapped;
  cFontDefinition* style = LabelTypeManager::Instance()->labelType1;
  LabelSprite* table = LabelSprite::createWithSpriteFrameName("gacha_rewardinfo_table.png",
                                                              miniGameText(kTitle), style, false, {100, 28});
  if (!table) return false;
  table->setLabelPosition({59, 340});
  setContentSize(table->getContentSize());
  MyView::addChildNode(this, table, {0, 0}, {0, 0});
  MyView::addChildNode(
      table, LabelSprite::createWithSpriteFrameName(nullptr, miniGameText(kHint), style, true, {88, 30}),
      {59, 313});
  const float middle = getContentSize().width / 2;
  Menu* eggs = Menu::create();
  addChild(eggs, 2);
  float top = 104;
  int type = 1;
  for (const char* egg :
       {"gacha_rewardinfo_btn_white", "gacha_rewardinfo_btn_silver", "gacha_rewardinfo_btn_gold"}) {
    MenuItem* item = MyView::createMenuItem({.frame = egg}, {this, &EggCatalogue::toggle});
    item->setTag(type++);
    MyView::addChildNode(eggs, item, {0.5f, 1}, {middle, top});
    top += 90;
  }
  addControl(eggs);
  addControl(this);
  return true;
}

void EggCatalogue::toggle(Node* egg) {
  Input::instance().noteChange();
  sound(SoundManager::kButton);
  const bool wasOpen = openEgg_ == egg->getTag();
  close();
  if (!wasOpen) open(static_cast<MenuItem*>(egg));
}

void EggCatalogue::close() {
  openEgg_ = 0;
  if (strip_) strip_->removeFromParent();
  strip_ = nullptr;
  table_ = nullptr;
}

void EggCatalogue::open(MenuItem* egg) {
  const DataManager& data = DataManager::Instance();
  openEgg_ = egg->getTag();
  prizes_.clear();
  std::vector<int> numbers;
  data.runQuery(
      "SELECT no FROM miniGachaRewardT WHERE egg_type=" + std::to_string(openEgg_) + " ORDER BY order_no",
      numbers);
  for (int no : numbers) {
    const MiniGachaRewardData* reward = data.getMiniGachaRewardData(no);
    const int kind = reward->getRewardType();
    int amount = reward->getRewardValue();
    if (kind == Prize::kGold || kind == Prize::kXp) {
      amount = static_cast<int>(rules::prizeOfEgg(amount, LoginUser::Instance().getLevel()));
    }
    prizes_.push_back({kind, amount, reward->getRewardNo()});
  }
  const float view = std::min(kTile.width * static_cast<float>(prizes_.size()), kLongest);
  strip_ = Node::create();
  strip_->setContentSize({view + 2 * kArrow, kTile.height});
  MyView::addChildNode(this, strip_, {0, 0}, {getContentSize().width + 5, egg->getPositionY() - 79});
  left_ = MyView::createSharedSprite(strip_, "gacha_rewardinfo_itemscroll_l0.png", {0, 0}, {0, 0});
  right_ = MyView::createSharedSprite(strip_, "gacha_rewardinfo_itemscroll_r0.png", {1, 0},
                                      {view + 2 * kArrow, 0});
  for (Sprite* arrow : {left_.get(), right_.get()}) readPictureFromRight(arrow);
  table_ = TableView::create(this, {view, kTile.height});
  table_->setDirection(ScrollDirection::Horizontal);
  table_->setDelegate(this);
  MyView::addChildNode(strip_, table_, {0, 0}, {kArrow, 0});
  addControl(table_);
  table_->reloadData();
  showArrows();
}

void EggCatalogue::showArrows() {
  if (!table_) return;
  const float offset = table_->getContentOffset().x;
  left_->setFrame(offset < 0 ? "gacha_rewardinfo_itemscroll_l1.png" : "gacha_rewardinfo_itemscroll_l0.png");
  const bool more = offset + table_->getScrolledSize().width > table_->getViewSize().width;
  right_->setFrame(more ? "gacha_rewardinfo_itemscroll_r1.png" : "gacha_rewardinfo_itemscroll_r0.png");
}

bool EggCatalogue::onTouchBegan(Touch* touch) {
  if (strip_ && strip_->containsWorldPoint(touch->getLocation())) return true;
  close();
  return false;
}

Size EggCatalogue::cellSize(TableView*, int) { return kTile; }

TableViewCell* EggCatalogue::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  if (Sprite* tile = createTile(prizes_[index])) MyView::addChildNode(cell, tile, {0, 0}, {1, 0});
  return cell;
}

void EggCatalogue::tableCellTouched(TableView*, TableViewCell* cell) {
  const int index = cell->getIndex();
  if (index >= 0 && index < static_cast<int>(prizes_.size())) tapped_(prizes_[index]);
}
