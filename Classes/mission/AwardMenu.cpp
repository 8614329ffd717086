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

constexpr Size kCell{661, 168};
constexpr float kEdge = 12, kMedalStep = 162, kMedalsWidth = 3 * kMedalStep - kEdge;
constexpr int kTitleText = 52, kMedals = 4, kCleared = 2;
const ColorA kBack{96, 56, 24, 255};
const ColorA kFronts[kMedals] = {
    {201, 154, 80, 255}, {209, 226, 236, 255}, {251, 200, 70, 255}, {111, 174, 61, 255}};

Node* createGauge(int medal, bool cleared, int count, int target) {
  Sprite* cover = Sprite::createWithFrame("awardmenu_gaugecover.png");
  const auto [w, h] = cover->getContentSize();
  Node* gauge = Node::create();
  gauge->setContentSize({w, h});
  ColorGauge* bar = ColorGauge::create(kBack, kFronts[medal], {w - 6, h - 9});
  bar->setValue(count, target);
  MyView::addChildNode(gauge, bar, {0, 0}, {3, 6});
  MyView::addChildNode(gauge, cover, {0, 0}, {0, 0});
  Node* text = cleared ? static_cast<Node*>(Sprite::createWithFrame("awardmenu_complete.png"))
                       : MyView::createNumberFraction(count, target, "fonts/numw_14x18.fnt", false);
  MyView::addChildNode(gauge, text, {w / 2, h / 2 + 1});
  return gauge;
}

Sprite* createMedal(const AwardData& award, int medal, bool won) {
  Sprite* table = Sprite::createWithFrame(fillText("awardmenu_medaltable_%d_%d.png", {medal + 1, won}));
  const auto [w, h] = table->getContentSize();
  if (medal == kMedals - 1) {
    if (Sprite* icon = IconFactory::createFixedObjectIcon(award.getRewardFixedObjectNo(), 1))
      MyView::addChildNode(table, icon, {w / 2, h / 2});
    return table;
  }
  constexpr const char* kFont = "fonts/numw_14x18.fnt";
  // The medal in the picture `table` lies within the left `kPainted` points, also in Arabic.
  constexpr float kPainted = 49, kMargin = 7;
  const float side = Node::mirrored() ? kMargin : kPainted;
  const auto add = [&](BitmapLabel* amount, float below) {
    MyView::fitNumber(amount, w - kPainted - kMargin);
    MyView::addChildNode(table, amount, {0, 0.5f}, {side, h - below});
  };
  if (award.rewardGold[medal] > 0) add(MyView::createNumberWithIconGold(award.rewardGold[medal], kFont), 25);
  if (award.rewardXp[medal] > 0) add(MyView::createNumberWithIconXp(award.rewardXp[medal], kFont), 50);
  return table;
}

Sprite* createRow(const AwardData& data, const Award* award) {
  Sprite* row = Sprite::createWithFrame("awardmenu_itemtable.png");
  const auto [w, h] = row->getContentSize();
  const int medal = std::clamp(award ? award->getLevel() : 1, 1, kMedals) - 1;
  const bool cleared = award && award->getState() == kCleared;
  const int target = data.targetCount[medal];
  constexpr Size kHalf{kMedalsWidth / 2 - 4, 30};
  MyView::createSLabel(row, data.getName(), kCaptionFont, 20, {0, 0.5f}, {kEdge, h - 20}, kHalf);
  MyView::createSLabel(row, fillText(data.getDesc(), {target}), kTextFont, 15, {1, 0.5f},
                       {kEdge + kMedalsWidth, h - 20}, kHalf);
  MyView::addChildNode(row, createGauge(medal, cleared, award ? award->getCount() : 0, target), {0, 1},
                       {kEdge, h - 36});
  for (int i = 0; i < kMedals; ++i)
    MyView::addChildNode(row, createMedal(data, i, cleared || i < medal), {0, 0},
                         {kEdge + kMedalStep * static_cast<float>(i), kEdge});
  return row;
}

}  // namespace

AwardMenu* AwardMenu::create() { return make<AwardMenu>(); }

bool AwardMenu::init() {
  if (!PanelWindow::init("awardmenu_topbg.png")) return false;
  addTitle("awardmenu_title.png", kTitleText);
  DataManager::Instance().runQuery("SELECT no FROM awardT ORDER BY no", awards_);
  std::erase_if(awards_, [](int no) { return !DataManager::Instance().getAwardData(no); });
  list_ = addList(this, {kCell.width, 2 * kCell.height}, 11);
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

Size AwardMenu::cellSize(TableView*, int) { return kCell; }

TableViewCell* AwardMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  if (const AwardData* data = DataManager::Instance().getAwardData(awards_[index]))
    MyView::addChildNode(cell, createRow(*data, AwardManager::Instance().get(awards_[index])), {0, 0},
                         {0, 6});
  return cell;
}
