#include "mission/EventMissionDescWindow.h"

#include <algorithm>

#include "app/GameCenterAdaptor.h"
#include "core/Contract.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "popup/MissionClearPopups.h"
#include "ui/MyView.h"
#include "ui/NetImage.h"

namespace {

constexpr Size kTable{579, 394}, kMission{535, 109}, kRewards{535, 44};
constexpr float kMissionY = 102, kRewardsY = 50, kNoteY = 32;
constexpr float kPictures = 55, kTexts = 116, kTextWidth = 407;  // the two columns on the plates
constexpr int kRewardText = 1500, kNoteText = 1501, kTimeText = 1502, kShopText = 202;

NineSlice* addPlate(Node* parent, const Size& size, float bottom) {
  NineSlice* plate = NineSlice::createWithFrame("eventmsdesc_subtable9.png");
  plate->setContentSize(size);
  MyView::addChildNode(parent, plate, {0.5f, 0}, {kTable.width / 2, bottom});
  return plate;
}

}  // namespace

EventMissionDescWindow* EventMissionDescWindow::create() { return make<EventMissionDescWindow>(); }

// The window is hidden until its background picture has been loaded.
bool EventMissionDescWindow::init() {
  Node* table = Node::create();
  table->setContentSize(kTable);
  table->setAnchorPoint(0.5f, 0.5f);
  table->setVisible(false);
  if (!ButtonWindow::init(table, kHalfDim, {0, -12})) return false;
  addCloseButton();
  addControl(this);
  return true;
}

void EventMissionDescWindow::onEnter() {
  ButtonWindow::onEnter();
  fetchEventMission({this, &EventMissionDescWindow::receive}, {this, [this] { end(kClose); }});
  schedule(&EventMissionDescWindow::countDown, 0.2f);
}

void EventMissionDescWindow::onExit() {
  logLine("eventmissionexit");
  EventMissionManager::Instance().clearList();
  ButtonWindow::onExit();
}

void EventMissionDescWindow::receive(int result, const Json::Value& answer) {
  if (result != Result::Ok) return GameCenterAdaptor::NetworkErrorPopup(nullptr);
  EventMission mission;
  mission.no = kEventMissionNo;
  mission.iconImageUrl = Value::text(answer, "icon_image_url");
  mission.tableImageUrl = Value::text(answer, "table_image_url");
  mission.markType = Value::integer(answer, "mark_type");
  mission.npcType = Value::integer(answer, "npc_type");
  mission.title = Value::text(answer, "title_text");
  mission.desc = Value::text(answer, "desc_text");
  mission.marketLinkType = Value::integer(answer, "marketlink_type");
  mission.marketLinkNo = Value::integer(answer, "marketlink_no");
  mission.state = Value::integer(answer, "state");
  mission.targetCount = Value::integer(answer, "target_count");
  mission.targetTotal = Value::integer(answer, "target_total");
  mission.startTimeSec = Value::number(answer, "start_time");
  mission.endTimeSec = Value::number(answer, "end_time");
  mission.reward = {0, Value::number(answer, "reward_gold"), Value::number(answer, "reward_coupon")};
  mission.rewardObjectNo = Value::integer(answer, "reward_object_no");
  mission.rewardObjectNum = Value::integer(answer, "reward_object_count");
  showMission(mission);
  EventMissionManager::Instance().addMission(std::move(mission));
}

void EventMissionDescWindow::showMission(const EventMission& mission) {
  end_ = mission.endTimeSec;
  linkType_ = mission.marketLinkType;
  linkNo_ = mission.marketLinkNo;
  NetImage* picture = NetImage::create(mission.tableImageUrl, kTable, [table = WeakPtr(body())](NetImage*) {
    if (table) table->setVisible(true);
  });
  if (picture) {
    picture->setPosition(0, 0);
    picture->setAnchorPoint(0, 0);
    body()->addChild(picture, -1);
  }

  NineSlice* table = addPlate(body(), kMission, kMissionY);
  Sprite* icons =
      MyView::createSharedSprite(table, "eventmsdesc_icontable.png", {kPictures, kMission.height / 2});
  const auto [w, h] = icons->getContentSize();
  if (NetImage* icon = NetImage::create(mission.iconImageUrl, {60, 60}))
    MyView::addChildNode(icons, icon, {w / 2, h / 2 + 12});
  if (mission.markType == 1 || mission.markType == 2) {
    const std::string mark = fillText("msdesc_typemark_%d.png", {mission.markType});
    MyView::createSharedSprite(icons, mark.c_str(), {0, 1}, {-15, h + 13});
  }
  MyView::createSLabel(icons, fillText("%d/%d", {mission.targetCount, mission.targetTotal}), kTextFont, 16,
                       {0.5f, 0}, {w / 2, 5}, {w - 12, h});
  Label* words = MyView::createMLabel(table, mission.desc, {kTextWidth, 0}, HAlign::Left, kTextFont, 16,
                                      {0, 0.5f}, {kTexts, 76});
  cutLabel(words, {kTextWidth, 50});
  time_ = MyView::createSLabel(table, "00d 00h 00m", kTextFont, 16, {0, 0.5f}, {kTexts, 29});
  if (linkType_ >= 1 && linkType_ <= 4)
    addButton(MyView::createMenuItem({.normal = "eventmsdesc_btn_marketlink.png",
                                      .text = DataManager::uiText(kShopText),
                                      .style = LabelTypeManager::Instance()->labelType11}),
              {(kTable.width + kMission.width) / 2 - 10, kMissionY + 29}, kShop, {1, 0.5f});
  showRewards(mission);
  MyView::createSLabel(body(), DataManager::text(kNoteText), kTextFont, 14, kCentre,
                       {kTable.width / 2, kNoteY}, {kRewards.width, 20});
  countDown(0);
}

void EventMissionDescWindow::showRewards(const EventMission& mission) {
  NineSlice* table = addPlate(body(), kRewards, kRewardsY);
  MyView::createSLabel(table, DataManager::text(kRewardText), kCaptionFont, 16, kCentre,
                       {kPictures, kRewards.height / 2}, {94, kRewards.height});
  float x = kTexts;
  const auto add = [&](const char* picture) {
    return MyView::createSharedSprite(table, picture, {0, 0.5f}, {x, kRewards.height / 2});
  };
  const auto addAmount = [&](const char* picture, int64_t amount) {
    if (amount < 1) return;
    Sprite* icon = add(picture);
    const Size size = icon->getContentSize();
    const Node* number = MyView::createNumber(icon, amount, "fonts/numw_14x18.fnt", {0, 0.5f},
                                              {size.width + 4, size.height / 2}, true);
    x += size.width + number->getContentSize().width + 24;
  };
  addAmount("eventms_rewardicon_xp.png", mission.reward.xp);
  addAmount("eventms_rewardicon_gold.png", mission.reward.gold);
  addAmount("eventms_rewardicon_coupon.png", mission.reward.coupon);
  const FixedObjData* object =
      mission.rewardObjectNo > 0 ? DataManager::Instance().getFixedObjData(mission.rewardObjectNo) : nullptr;
  if (object && mission.rewardObjectNum > 0) {
    Sprite* icon = add("eventms_rewardicon_object.png");
    const Size size = icon->getContentSize();
    MyView::createSLabel(icon, fillText("%s × %d", {object->getName(), mission.rewardObjectNum}), kTextFont,
                         16, {0, 0.5f}, {size.width + 4, size.height / 2},
                         {kRewards.width - x - size.width - 16, kRewards.height});
  }
}

void EventMissionDescWindow::countDown(float) {
  if (end_ <= 0 || !time_) return;
  const int64_t left = std::max<int64_t>(0, end_ - MyUtil::gettimeofdaysec());
  constexpr int kNamed = 1403;  // the text "%s: %s"
  time_->setString(
      fillText(DataManager::text(kNamed), {DataManager::text(kTimeText), MyUtil::secToTimeTTF(left)}));
}
