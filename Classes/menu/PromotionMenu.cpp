#include "menu/PromotionMenu.h"

#include <map>

#include "core/Contract.h"
#include "core/MyUtil.h"
#include "core/ServerDefine.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/widgets/TextFieldTTFEx.h"
#include "popup/PicturePopups.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/Rewards.h"
#include "ui/MyView.h"

namespace {
constexpr int kHintText = 1, kRedeemText = 10;
constexpr int kWrongLengthPopup = 900;
constexpr size_t kCodeLength = 16;
// The name of the setting for a sent code that has no answer yet. Its value is "CODE KEY", with the key of
// the request.
constexpr const char* kUnanswered = "promotion_unanswered";
constexpr Size kFieldSize{390, 36};
const Color kHintColor{150, 150, 150};

std::string promotionText(int no) {
  const PromotionData* text = DataManager::Instance().getPromotionData(no);
  return text ? text->getText() : "";
}
}  // namespace

struct PromotionMenu::Event {
  bool (ServerDefine::*isOn)() const;
  const char* endpoint;
  bool hasTitle;
  // For each result with which the server refuses a code, the number of the popup that tells the player.
  std::map<int, int> refusals;
};

namespace {
const PromotionMenu::Event kEvents[] = {
    {&ServerDefine::getIsPromotionEnabled,
     "coupon_event.php",
     false,
     {{2, 901}, {3, 902}, {4, 907}, {5, 908}}},
    {&ServerDefine::getIsOldPromotionEnabledOrla, "orla_event1.php", true, {{2, 901}, {3, 902}}},
    {&ServerDefine::getIsOldPromotionEnabledQuiz, "quiz_event1.php", true, {{2, 901}, {3, 907}}}};

const PromotionMenu::Event* runningEvent() {
  for (const PromotionMenu::Event& event : kEvents) {
    if ((ServerDefine::Instance().*event.isOn)()) return &event;
  }
  return nullptr;
}
}  // namespace

bool PromotionMenu::isEnabled() { return runningEvent() != nullptr; }
PromotionMenu* PromotionMenu::create() {
  const Event* event = runningEvent();
  return event ? make<PromotionMenu>(*event) : nullptr;
}

bool PromotionMenu::init(const Event& event) {
  constexpr float kFieldY = 138;
  if (!ButtonWindow::init("promotion_bg.png", kHalfDim)) return false;
  event_ = &event;
  const float w = body()->getContentSize().width;
  if (event.hasTitle) addTitle("promotion_text_00.png", promotionText(kHintText));
  field_ = TextFieldTTFEx::textFieldWithPlaceHolderEx(promotionText(kHintText), kTextFont, 28);
  field_->SetMaxLen(kCodeLength);
  field_->SetShortLen(kCodeLength + 1);
  field_->setPlaceholderColor(kHintColor);
  field_->setTypedColor(kRust);
  const Point corner = body()->getBoundingBox().origin;
  field_->setPosition(corner.x + w / 2, corner.y + kFieldY);
  addChild(field_, 1);
  addButton(MyView::createEmptyItem(kFieldSize, nullptr), {w / 2, kFieldY}, kField);
  addButton(MyView::createMenuItem({.normal = "promotion_btn_trade.png",
                                    .selected = "promotion_btn_trade_p.png",
                                    .text = promotionText(kRedeemText),
                                    .style = LabelTypeManager::Instance()->labelType11}),
            {w / 2, 64}, kRedeem);
  addCloseButton();
  return true;
}

void PromotionMenu::menuCallback(MenuItem* item) {
  if (item->getTag() == kField) {
    field_->attachWithIME();
  } else if (item->getTag() == kRedeem) {
    redeem();
  } else {
    end(item->getTag());
  }
}

void PromotionMenu::redeem() {
  const std::string& code = field_->OriString();
  if (code.size() != kCodeLength) return addChild(Popup::create(this, nullptr, kWrongLengthPopup), 2);
  // Each player can use a code only once. If the answer got lost, the next try with the code sends the same
  // key, to get that answer.
  SettingsStore& settings = SettingsStore::instance();
  const std::string unanswered = settings.getText(kUnanswered);
  const bool isAgain = unanswered.starts_with(code + " ");
  const int64_t key = isAgain ? MyUtil::Atoll(unanswered.substr(kCodeLength + 1)) : MyUtil::gettimekey();
  settings.setText(kUnanswered, code + " " + std::to_string(key));
  settings.flush();
  const Callback<void(int, const Json::Value&)> answered(this, &PromotionMenu::redeemed);
  const GameRequest request{.endpoint = event_->endpoint,
                            .fields = {{"coupon_no", code}, {"key", key}},
                            .busy = Busy::PlatformWheel,
                            .commonFrom = 100};
  GameRequest::send(request, [=](int result, const Json::Value& answer) {
    SettingsStore::instance().setText(kUnanswered, "");
    answered(result, answer);
    if (isAgain) requests::catchUp();
  });
}

void PromotionMenu::redeemed(int result, const Json::Value& answer) {
  if (result == Result::Ok) return showReward(answer);
  const auto refusal = event_->refusals.find(result);
  Popup* popup = refusal == event_->refusals.end() ? NetResultFailPopup::create(this, nullptr, result)
                                                   : Popup::create(this, nullptr, refusal->second);
  addChild(popup, 2);
}

void PromotionMenu::showReward(const Json::Value& answer) {
  const int64_t count = Value::number(answer, "reward_count");
  const int no = Value::integer(answer, "reward_object_no");
  switch (Value::integer(answer, "reward_type")) {
    case GiftType::Gold:
      addGold(count);
      return addChild(PromotionEventRewardPopupGold::create(this, nullptr, count), 2);
    case GiftType::Coupons:
      addCoupons(count);
      return addChild(PromotionEventRewardPopupCoupon::create(this, nullptr, count), 2);
    case GiftType::Object:
      ObjectInven::Instance().add(no, count);
      return addChild(PromotionEventRewardPopupObject::create(this, nullptr, no, count), 2);
  }
}
