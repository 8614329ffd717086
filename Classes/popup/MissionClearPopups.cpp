#include "popup/MissionClearPopups.h"

#include "core/Contract.h"
#include "core/LanguageUtil.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "popup/PopupPieces.h"
#include "protocol/GameRequest.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NetImage.h"
#include "ui/NodeHelpers.h"

void MissionClearPopup::onEnter() {
  Popup::onEnter();
  SoundManager::Instance().playSound(SoundManager::kMissionComplete, false);
}

// --- Daily missions

bool DailySubMissionClearPopup::init(BaseDelegate* screen, PopupDelegate* listener,
                                     const DailySubMission* mission) {
  constexpr int kNo = 1100;
  const PopupData* row = DataManager::Instance().getPopupData(kNo);
  const DailySubMissionData* data = DataManager::Instance().getDailySubMissionData(mission->no);
  if (!row || !data ||
      !Popup::init(screen, listener, kNo, row->getTitle(), "", row->getType(), row->getIsExitBtn())) {
    return false;
  }
  const Size& size = panel()->getContentSize();
  const float middle = size.width / 2;
  if (Sprite* icon = IconFactory::createDailySubMissionIcon(mission->no, 1.2f)) {
    MyView::addChildNode(panel(), icon, {middle, size.height - 88});
  }
  addLine(panel(), {.text = data->getName(),
                    .position = {middle, size.height - 144},
                    .room = {size.width - 60, 44},
                    .wraps = true});
  MyView::createSharedSprite(panel(), "todaymsclear_label_reward.png", {middle, size.height - 197});

  const char* font = "fonts/numw_22x30.fnt";
  const MissionReward& reward = mission->reward;
  std::vector<Node*> numbers;
  if (reward.xp > 0) numbers.push_back(MyView::createNumberWithIconXp(reward.xp, font));
  if (reward.gold > 0) numbers.push_back(MyView::createNumberWithIconGold(reward.gold, font));
  if (reward.coupon > 0) numbers.push_back(MyView::createNumberWithIconCoupon(reward.coupon, font));
  addAmounts(panel(), numbers, {middle, 134});
  return true;
}

bool DailyMissionClearPopup::init(BaseDelegate* screen, PopupDelegate* listener,
                                  const DailyMission* mission) {
  constexpr int kNo = 1101, kPraise = 1402;
  const PopupData* row = DataManager::Instance().getPopupData(kNo);
  Sprite* table = Sprite::createWithFrame("todaymsclear_table.png");
  if (!row || !Popup::init(screen, listener, kNo, table, "", "", row->getType(), row->getIsExitBtn())) {
    return false;
  }
  const Size& size = table->getContentSize();
  const float middle = size.width / 2;
  Sprite* cook =
      MyView::createSharedSprite(table, "todaymsclear_npc.png", {0, 0}, {middle - 197, size.height - 139});
  if (Sprite* balloon = MyView::createSharedSprite(cook, "todaymsclear_npcballoon.png", {0, 0}, {148, -3})) {
    addLine(balloon, {.text = DataManager::text(kPraise), .position = {130, 61}, .room = {200, 90}});
    readPictureFromRight(balloon);
  }
  readPictureFromRight(cook);
  MyView::createSharedSprite(table, "todaymsclear_label_reward.png", {middle, size.height - 163});

  const std::pair<const char*, int64_t> kinds[] = {
      {"todaymsclear_reward_xp.png", mission->reward.xp},
      {"todaymsclear_reward_gold.png", mission->reward.gold},
      {"todaymsclear_reward_coupon.png", mission->reward.coupon}};
  std::vector<Node*> rewards;
  for (const auto& [frame, amount] : kinds) {
    Sprite* card = amount > 0 ? Sprite::createWithFrame(frame) : nullptr;
    if (!card) continue;
    const Size& room = card->getContentSize();
    MyView::createNumber(card, amount, "fonts/numw_16x20.fnt", {0.5f, 0.5f},
                         {room.width / 2, room.height / 2 - 28}, true);
    rewards.push_back(card);
  }
  addRow(table, rewards, {middle, size.height - 236}, 134);
  return true;
}

// --- Event missions

bool EventMissionClearPopup::init(BaseDelegate* screen, PopupDelegate* listener) {
  constexpr int kNo = 1200, kHint = 1501;
  const PopupData* row = DataManager::Instance().getPopupData(kNo);
  Node* table = createShiningTable("msclear_table.png", "msclear_table2.png", "missionclear_ani");
  if (!row ||
      !Popup::init(screen, listener, kNo, table, row->getTitle(), "", row->getType(), row->getIsExitBtn())) {
    return false;
  }
  const Size& size = table->getContentSize();
  const float middle = size.width / 2;
  title_ = MyView::createSLabel(table, "", kCaptionFont, 23, kCentre, {middle, size.height - 126});
  MyView::createSharedSprite(table, "eventmsclear_label_reward.png", {middle, size.height - 178});
  addLine(table, {.text = DataManager::text(kHint),
                  .size = 14,
                  .position = {middle, 33},
                  .room = {size.width - 46, 20}});
  return true;
}

void EventMissionClearPopup::onEnter() {
  MissionClearPopup::onEnter();
  sendDataGetEventMissionInfo();
}

void fetchEventMission(const Callback<void(int, const Json::Value&)>& fetched,
                       const Callback<void()>& afterLoss) {
  GameRequest::send({.endpoint = "get_eventmission_info.php",
                     .fields = {{"language_type", LanguageUtil::Instance().getCurrentLanguageType()}},
                     .busy = Busy::PlatformWheel,
                     .hasKey = false,
                     .isChange = false,
                     .afterLoss = afterLoss},
                    fetched);
}

void EventMissionClearPopup::sendDataGetEventMissionInfo() {
  fetchEventMission({this, &EventMissionClearPopup::parseRecvDataGetEventMissionInfo});
}

void EventMissionClearPopup::parseRecvDataGetEventMissionInfo(int result, const Json::Value& answer) {
  constexpr int kDone = 2;
  if (result != Result::Ok || Value::integer(answer, "state") != kDone) return;
  setFestival(Value::text(answer, "title_text"), Value::text(answer, "icon_image_url"));
  setReward({.gold = Value::number(answer, "reward_gold"), .coupon = Value::number(answer, "reward_coupon")},
            Value::integer(answer, "reward_object_no"), Value::integer(answer, "reward_object_count"));
}

void EventMissionClearPopup::setFestival(const std::string& title, const std::string& picture) {
  if (title.empty() || !title_->getString().empty()) return;
  const Size& size = panel()->getContentSize();
  if (NetImage* icon = NetImage::create(picture, {72, 72})) {
    MyView::addChildNode(panel(), icon, {size.width / 2, size.height - 70});
  }
  title_->setString(title);
  fitLabel(title_, {size.width - 60, 34});
}

void EventMissionClearPopup::setReward(const MissionReward& reward, int objectNo, int objectCount) {
  std::vector<Node*> items;
  if (reward.xp > 0) items.push_back(createRewardItem(kXp, reward.xp));
  if (reward.gold > 0) items.push_back(createRewardItem(kGold, reward.gold));
  if (reward.coupon > 0) items.push_back(createRewardItem(kCoupon, reward.coupon));
  if (objectNo > 0 && objectCount > 0) items.push_back(createRewardItem(kObject, objectCount, objectNo));
  std::erase(items, nullptr);
  for (const Ptr<Node>& old : rewards_) old->removeFromParent();
  rewards_.assign(items.begin(), items.end());
  addRow(panel(), items, {panel()->getContentSize().width / 2, 106}, 156);
}

Node* EventMissionClearPopup::createRewardItem(Kind kind, int64_t amount, int objectNo) {
  constexpr const char* kFrames[] = {"eventmsclear_reward_xp.png", "eventmsclear_reward_gold.png",
                                     "eventmsclear_reward_coupon.png", "eventmsclear_reward_object.png"};
  Sprite* card = Sprite::createWithFrame(kFrames[kind]);
  if (!card) return nullptr;
  const Size& size = card->getContentSize();
  const Point middle{size.width / 2, size.height / 2};
  const char* font = "fonts/numw_16x20.fnt";
  if (kind == kObject) {
    if (const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo)) {
      addLine(card, {.text = object->getName(),
                     .size = 16,
                     .position = middle - Point{0, 7},
                     .room = {size.width - 16, 22}});
    }
  }
  BitmapLabel* number = kind == kObject ? MyView::createNumberWithIconMulti(amount, font)
                                        : MyView::createNumber(amount, font, true);
  if (number) MyView::addChildNode(card, number, middle - Point{0, 32});
  return card;
}
