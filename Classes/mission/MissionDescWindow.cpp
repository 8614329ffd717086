#include "mission/MissionDescWindow.h"

#include <algorithm>

#include "app/AdBrixController.h"
#include "core/Contract.h"
#include "core/DownFileUtils.h"
#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/MissionManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObject.h"

namespace {

constexpr Color kInk{58, 40, 18}, kWhite{255, 255, 255};
constexpr Size kDescription{559, 93}, kTarget{559, 142}, kIcon{109, 109};
constexpr Point kTargetPlace{0, 123};
constexpr int kCleared = 2;
constexpr int kObjectLink = 2;
constexpr int kBuildingText = 262, kCompleteText = 203, kShopText = 197, kGoOnText = 263;
constexpr int kRewardText = 10001, kAllDoneText = 903, kCookText = 904;

NineSlice* createPlate(const char* name, const Size& size) {
  NineSlice* plate =
      NineSlice::create(DownFileUtils::Instance().getFixedFullPath(fillText("images/9path/%s.png", {name})));
  plate->setContentSize(size);
  return plate;
}

}  // namespace

MissionDescWindow* MissionDescWindow::create(const MissionProgress& progress) {
  return make<MissionDescWindow>(progress);
}

bool MissionDescWindow::init(const MissionProgress& progress) {
  progress_ = progress;
  mission_ = DataManager::Instance().getMissionData(progress.no);
  if (!mission_ || !ButtonWindow::init("msdesc_table.png", kHalfDim, {0, -12})) return false;
  const Game* game = mission_->getMarketLinkType() == kObjectLink ? Game::getInstance() : nullptr;
  const int object = mission_->getMarketLinkNo();
  const FixedObject* place = game ? game->findPlaceToGoOn(object) : nullptr;
  goesOn_ = place || (game && game->isStoredToGoOn(object));
  const bool isStove = place && isCookTable(place->getData().getType());
  const std::string& advice = progress.state == kCleared          ? DataManager::text(kAllDoneText)
                              : place && !place->getIsInstalled() ? DataManager::uiText(kBuildingText)
                              : isStove                           ? DataManager::text(kCookText)
                                                                  : mission_->getHint();
  const auto [w, h] = body()->getContentSize();
  addTitle("menu_titletable_l.png", mission_->getName(), 18)->setTextColor(kWhite);
  MyView::addChildNode(body(), createDescription(), {w / 2, h - 94});

  Label* hint = MyView::createMLabel(body(), advice, {459, 0}, HAlign::Center, kTextFont, 16, kCentre,
                                     {w / 2, h - 168}, {459, 44});
  hint->setTextColor(kInk);
  balanceLines(hint);
  MyView::createSharedSprite(body(), "msdesc_hinticon.png", {1, 0.5f},
                             {w / 2 - hint->getContentSize().width / 2 - 8, h - 168});
  MyView::addChildNode(body(), createTarget(), {w / 2, kTargetPlace.y});
  addTargetButtons();
  addRewards();
  addCloseButton();
  addControl(this);
  return true;
}

Node* MissionDescWindow::createDescription() const {
  NineSlice* table = createPlate("msdesc_desctable9", kDescription);
  const std::string person = fillText("msdesc_descchar_%d.png", {mission_->getDescNpcKind()});
  MyView::createSharedSprite(table, person.c_str(), {0, 0}, {2, 2});
  MyView::createMLabel(table, mission_->getDesc(), {387, 0}, HAlign::Left, kTextFont, 16, {0, 0.5f},
                       {140, kDescription.height / 2}, {387, kDescription.height - 12})
      ->setTextColor(kWhite);
  return table;
}

Node* MissionDescWindow::createTarget() const {
  NineSlice* table = createPlate("msdesc_targettable9", kTarget);
  NineSlice* box = createPlate("msdesc_targeticontable9", kIcon);
  MyView::addChildNode(table, box, {0, 0.5f}, {16, kTarget.height / 2});
  if (Sprite* icon = IconFactory::createMissionIcon(progress_.no, 1))
    MyView::addChildNode(box, icon, {kIcon.width / 2, kIcon.height / 2 + 4});
  if (mission_->getMarkType() > 0) {
    const std::string mark = fillText("msdesc_typemark_%d.png", {mission_->getMarkType()});
    MyView::createSharedSprite(box, mark.c_str(), {8, kIcon.height - 8});
  }
  MyView::createSLabel(box, fillText("%d/%d", {progress_.count, progress_.total}), kTextFont, 18, {0.5f, 0},
                       {kIcon.width / 2, 2}, {kIcon.width - 12, kIcon.height})
      ->setTextColor(kInk);
  MyView::createMLabel(table, mission_->getDescSummary(), {400, 0}, HAlign::Left, kTextFont, 18, {0, 0.5f},
                       {142, kTarget.height / 2 + 35}, {400, 60})
      ->setTextColor(kInk);
  return table;
}

void MissionDescWindow::addTargetButtons() {
  if (progress_.state == kCleared) return;
  cFontDefinition* style = LabelTypeManager::Instance()->labelType11;
  const float left = (body()->getContentSize().width - kTarget.width) / 2, y = kTargetPlace.y - 35;
  if (progress_.coupon > 0) {
    MenuItem* item = addButton(MyView::createMenuItem({.normal = "msdesc_btn_complete.png",
                                                       .text = DataManager::uiText(kCompleteText),
                                                       .style = style,
                                                       .box = {90, 40},
                                                       .label = {115, 26}}),
                               {left + 328, y}, kComplete, {0, 0.5f});
    MyView::createSLabel(item, fillText("X%d", {progress_.coupon}), kTextFont, 16, {0, 0.5f},
                         {37, item->getContentSize().height / 2}, {30, 24});
  }
  if (mission_->isMarketLink())
    addButton(MyView::createMenuItem({.normal = "msdesc_btn_marketlink.png",
                                      .text = DataManager::uiText(goesOn_ ? kGoOnText : kShopText),
                                      .style = style}),
              {left + 142, y}, kGo, {0, 0.5f});
}

void MissionDescWindow::addRewards() {
  const float middle = body()->getContentSize().width / 2;
  constexpr float kY = 30;
  MyView::createSLabel(body(), DataManager::text(kRewardText), kCaptionFont, 24, kCentre, {middle - 166, kY},
                       {104, 36})
      ->setTextColor(kInk);
  const std::pair<const char*, int> rewards[] = {{"msdesc_rewardicon_xp.png", progress_.rewardXp},
                                                 {"msdesc_rewardicon_gold.png", progress_.rewardGold},
                                                 {"msdesc_rewardicon_coupon.png", progress_.rewardCoupon}};
  float x = middle - 96;
  for (const auto& [picture, amount] : rewards) {
    if (amount < 1) continue;
    Sprite* icon = MyView::createSharedSprite(body(), picture, {x, kY});
    const Size size = icon->getContentSize();
    const Node* number = MyView::createNumber(icon, amount, "fonts/numw_14x18.fnt", {0, 0.5f},
                                              {size.width + 6, size.height / 2}, true);
    x += std::max(120.0f, size.width + number->getContentSize().width + 20);
  }
}

void MissionDescWindow::menuCallback(MenuItem* item) {
  if (item->getTag() != kComplete) return end(item->getTag());
  Popup::ask(this, couponQuestion(this, progress_.coupon), [this](int button) {
    if (button == Popup::kYes) finishNow();
  });
}

void MissionDescWindow::finishNow() {
  GameRequest::send(
      {.endpoint = "instantly_mission.php", .fields = {{"mission_no", progress_.no}}, .busy = Busy::Wheel},
      Callback<void(int, const Json::Value&)>(this, &MissionDescWindow::finished));
}

void MissionDescWindow::finished(int result, const Json::Value& answer) {
  constexpr int kTooFewCoupons = 2;
  if (result == kTooFewCoupons) return addChild(CouponLackPopup::create(this, nullptr));
  if (result != Result::Ok) return addChild(NetResultFailPopup::create(this, nullptr, result));
  addCoupons(-Value::number(answer, "coupon"));
  AdBrixController::missionRetention();
  if (Mission* mission = MissionManager::Instance().getMissionByNo(Value::integer(answer, "mission_no")))
    mission->setState(Value::integer(answer, "state"));
  end(kBackKey);
  Json::Value counts = answer;
  // There is at least one reward to collect: that of this mission.
  counts["mission_count"] = std::max(1, Value::integer(answer, "mission_count"));
  storeCounts(counts);
}

void MissionDescWindow::onEnter() {
  ButtonWindow::onEnter();
  showLate(SoundManager::kMenuOpen);
}

void MissionDescWindow::onExit() {
  logLine("missiondescexit");
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::onExit();
}
