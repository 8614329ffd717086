#include "mission/AwardMenu.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/SocialService.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "ui/Gauge.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {

// A row has the trophy on its right, and on its left the progress above the three medals.
constexpr float kEdge = 10, kBetween = 6, kGauge = 26, kMedal = 58;
constexpr int kTitleText = 52, kMedals = 4, kCleared = 2;
const ColorA kBack{96, 56, 24, 255};
const ColorA kFronts[kMedals] = {
    {201, 154, 80, 255}, {209, 226, 236, 255}, {251, 200, 70, 255}, {111, 174, 61, 255}};

NineSlice* createPlate(const std::string& name, const Size& size) {
  NineSlice* plate = NineSlice::createWithFrame(name);
  plate->setContentSize(size);
  return plate;
}

Node* createGauge(float w, int medal, bool cleared, int count, int target) {
  Node* gauge = Node::create();
  gauge->setContentSize({w, kGauge});
  ColorGauge* bar = ColorGauge::create(kBack, kFronts[medal], {w - 6, kGauge - 9});
  bar->setValue(count, target);
  MyView::addChildNode(gauge, bar, {0, 0}, {3, 6});
  MyView::addChildNode(gauge, createPlate("awardmenu_gaugecover9.png", {w, kGauge}), {0, 0}, {0, 0});
  Node* text = cleared ? static_cast<Node*>(Sprite::createWithFrame("awardmenu_complete.png"))
                       : MyView::createNumberFraction(count, target, "fonts/numw_14x18.fnt", true);
  MyView::addChildNode(gauge, text, {w / 2, kGauge / 2 + 1});
  return gauge;
}

Node* createMedal(const AwardData& award, int medal, bool won, float width) {
  const Size size{width, kMedal};
  Node* table = createPlate(fillText("awardmenu_medaltable9_%d.png", {won}), size);
  constexpr float kPicture = 47, kNumbers = 26;  // from the middle of the plate to the left
  constexpr const char* kFont = "fonts/numw_14x18.fnt";
  const float middle = width / 2;
  const std::string picture = fillText("awardmenu_medal_%d_%d.png", {medal + 1, won});
  MyView::createSharedSprite(table, picture.c_str(), {middle - kPicture, kMedal / 2});
  const auto add = [&](BitmapLabel* amount, float y) {
    MyView::fitNumber(amount, middle + kNumbers - kBetween);
    MyView::addChildNode(table, amount, {0, 0.5f}, {middle - kNumbers, y});
  };
  if (award.rewardGold[medal] > 0) add(MyView::createNumberWithIconGold(award.rewardGold[medal], kFont), 41);
  if (award.rewardXp[medal] > 0) add(MyView::createNumberWithIconXp(award.rewardXp[medal], kFont), 17);
  return table;
}

Node* createTrophy(const AwardData& award, bool won) {
  Sprite* table = Sprite::createWithFrame(fillText("awardmenu_trophytable_%d.png", {won}));
  const auto [w, h] = table->getContentSize();
  if (Sprite* icon = IconFactory::createFixedObjectIcon(award.getRewardFixedObjectNo(), 0.9f)) {
    icon->setOpacity(won ? 255 : 102);  // as pale as a medal that isn't won yet
    MyView::addChildNode(table, icon, {w / 2, h / 2});
  }
  return table;
}

Node* createRow(const AwardData& data, const Award* award, const Size& size) {
  Node* row = createPlate("awardmenu_itemtable9.png", size);
  const int medal = std::clamp(award ? award->getLevel() : 1, 1, kMedals) - 1;
  const bool cleared = award && award->getState() == kCleared;
  const int target = data.targetCount[medal];
  Node* trophy = createTrophy(data, cleared);
  MyView::addChildNode(row, trophy, {1, 0}, {size.width - kEdge, kEdge});
  const float room = size.width - trophy->getContentSize().width - 3 * kEdge, y = size.height - 19;
  MyView::createSLabel(row, data.getName(), kCaptionFont, 20, {0, 0.5f}, {kEdge, y}, {room / 2 - 4, 30});
  MyView::createSLabel(row, fillText(data.getDesc(), {target}), kTextFont, 15, {1, 0.5f}, {kEdge + room, y},
                       {room / 2 - 4, 30});
  MyView::addChildNode(row, createGauge(room, medal, cleared, award ? award->getCount() : 0, target), {0, 0},
                       {kEdge, kEdge + kMedal + kBetween});
  const float step = (room + kBetween) / (kMedals - 1);
  for (int i = 0; i < kMedals - 1; ++i)
    MyView::addChildNode(row, createMedal(data, i, cleared || i < medal, step - kBetween), {0, 0},
                         {kEdge + step * static_cast<float>(i), kEdge});
  return row;
}

}  // namespace

AwardMenu* AwardMenu::create() { return make<AwardMenu>(); }

bool AwardMenu::init() {
  if (!PanelWindow::init("awardmenu_topbg.png")) return false;
  addTitle("awardmenu_title.png", kTitleText);
  DataManager::Instance().runQuery("SELECT no FROM awardT ORDER BY no", awards_);
  std::erase_if(awards_, [](int no) { return !DataManager::Instance().getAwardData(no); });
  list_ = addRows(this);
  if (GCGameCenterInfo::Instance().GetGameCenterStatus()) addPlatformButton();
  return true;
}

void AwardMenu::addPlatformButton() {
  const char* name =
      SocialService::Instance().isGoogleGameCenter() ? "google_achievements" : "ios_achievements";
  MenuItem* item =
      MyView::createMenuItem({.frame = name}, [](Node*) { SocialService::Instance().achievementShow(); });
  if (!item) return;
  Menu* menu = Menu::create({item});
  menu->setPosition(getContentSize().width / 2 + 181, 390);  // between two medals on the shelf
  addChild(menu);
  addControl(menu);
}

void AwardMenu::onEnter() {
  PanelWindow::onEnter();
  const GameRequest request{
      .endpoint = "get_award_list.php", .busy = Busy::PlatformWheel, .hasKey = false, .isChange = false};
  GameRequest::send(request, [self = WeakPtr(this)](int result, const Json::Value& answer) {
    if (!self) return;
    if (result != Result::Ok) return self->addChild(NetResultFailPopup::create(self.get(), nullptr, result));
    for (const Json::Value& entry : Value::member(answer, "award_list")) {
      if (Award* award = AwardManager::Instance().get(Value::integer(entry, "award_no")))
        award->set(Value::integer(entry, "level"), Value::integer(entry, "state"),
                   Value::integer(entry, "count"));
    }
    self->list_->refreshVisibleCells();
  });
}

Size AwardMenu::cellSize(TableView*, int index) { return rowCell(index); }

TableViewCell* AwardMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  if (const AwardData* data = DataManager::Instance().getAwardData(awards_[index]))
    MyView::addChildNode(cell, createRow(*data, AwardManager::Instance().get(awards_[index]), rowSize()),
                         {0, 0}, {0, kRowGap});
  return cell;
}
