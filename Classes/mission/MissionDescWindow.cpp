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

constexpr Color kWhite{255, 255, 255};
constexpr Size kDescription{554, 93}, kTarget{554, 130};
constexpr float kTargetY = 133;
// Every row has a picture around `kPictures` and a text from `kTexts` on, counted from the plates' edge.
constexpr float kPictures = 66, kTexts = 138, kTextWidth = 402, kCaption = 109;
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
  addTitle("menu_titletable_l.png", mission_->getName());
  MyView::addChildNode(body(), createDescription(), {w / 2, h - 90});

  const float left = (w - kTarget.width) / 2;
  MyView::createSharedSprite(body(), "msdesc_hinticon.png", {left + kPictures, h - 164});
  balanceLines(MyView::createMLabel(body(), advice, {kTextWidth, 0}, HAlign::Left, kTextFont, 16, {0, 0.5f},
                                    {left + kTexts, h - 164}, {kTextWidth, 46}));
  MyView::addChildNode(body(), createTarget(), {w / 2, kTargetY});
  addTargetButtons();
  addRewards();
  addCloseButton();
  addControl(this);
  return true;
}

Node* MissionDescWindow::createDescription() const {
  NineSlice* table = createPlate("msdesc_desctable9", kDescription);
  const std::string person = fillText("msdesc_descchar_%d.png", {mission_->getDescNpcKind()});
  MyView::createSharedSprite(table, person.c_str(), {0.5f, 0}, {kPictures, 2});
  Label* words = MyView::createMLabel(table, mission_->getDesc(), {kTextWidth, 0}, HAlign::Left, kTextFont,
                                      18, {0, 0.5f}, {kTexts, kDescription.height / 2},
                                      {kTextWidth, kDescription.height - 12});
  words->setTextColor(kWhite);
  return table;
}

Node* MissionDescWindow::createTarget() const {
  NineSlice* table = createPlate("msdesc_targettable9", kTarget);
  if (Sprite* icon = IconFactory::createMissionIcon(progress_.no, 1.2f))
    MyView::addChildNode(table, icon, {kPictures, kTarget.height / 2 + 12});
  if (mission_->getMarkType() > 0) {
    const std::string mark = fillText("msdesc_typemark_%d.png", {mission_->getMarkType()});
    MyView::createSharedSprite(table, mark.c_str(), {15, kTarget.height - 15});
  }
  MyView::createSLabel(table, fillText("%d/%d", {progress_.count, progress_.total}), kTextFont, 18, kCentre,
                       {kPictures, 22}, {kCaption, 30});
  MyView::createMLabel(table, mission_->getDescSummary(), {kTextWidth, 0}, HAlign::Left, kTextFont, 18,
                       {0, 0.5f}, {kTexts, kTarget.height / 2 + (hasButtons() ? 29.0f : 0.0f)},
                       {kTextWidth, 50});
  return table;
}

bool MissionDescWindow::hasButtons() const {
  return progress_.state != kCleared && (progress_.coupon > 0 || mission_->isMarketLink());
}

void MissionDescWindow::addTargetButtons() {
  if (!hasButtons()) return;
  cFontDefinition* style = LabelTypeManager::Instance()->labelType11;
  const float y = kTargetY - 27;
  float x = (body()->getContentSize().width - kTarget.width) / 2 + kTexts;
  if (mission_->isMarketLink()) {
    addButton(MyView::createMenuItem({.normal = "msdesc_btn_marketlink.png",
                                      .text = DataManager::uiText(goesOn_ ? kGoOnText : kShopText),
                                      .style = style}),
              {x, y}, kGo, {0, 0.5f});
    x += 162;
  }
  if (progress_.coupon > 0) {
    MenuItem* item = addButton(MyView::createMenuItem({.normal = "msdesc_btn_complete.png",
                                                       .text = DataManager::uiText(kCompleteText),
                                                       .style = style,
                                                       .box = {112, 40},
                                                       .label = {128, 26}}),
                               {x, y}, kComplete, {0, 0.5f});
    MyView::fitNumber(MyView::createNumber(item, progress_.coupon, "fonts/numw_14x18.fnt", {0, 0.5f},
                                           {44, item->getContentSize().height / 2}, false),
                      30);
  }
}

void MissionDescWindow::addRewards() {
  const float left = (body()->getContentSize().width - kTarget.width) / 2;
  constexpr float kY = 42;
  MyView::createSLabel(body(), DataManager::text(kRewardText), kCaptionFont, 20, kCentre,
                       {left + kPictures, kY}, {kCaption, 36});
  const std::pair<const char*, int> rewards[] = {{"msdesc_rewardicon_xp.png", progress_.rewardXp},
                                                 {"msdesc_rewardicon_gold.png", progress_.rewardGold},
                                                 {"msdesc_rewardicon_coupon.png", progress_.rewardCoupon}};
  Node* row = Node::create();
  MyView::addChildNode(body(), row, {0, 0}, {left + kTexts, kY});
  constexpr float kGap = 36;
  float x = 0;
  for (const auto& [picture, amount] : rewards) {
    if (amount < 1) continue;
    Sprite* icon = MyView::createSharedSprite(row, picture, {0, 0.5f}, {x, 0});
    const Size size = icon->getContentSize();
    const Node* number = MyView::createNumber(icon, amount, "fonts/numw_22x30.fnt", {0, 0.5f},
                                              {size.width + 4, size.height / 2}, true);
    x += size.width + number->getContentSize().width + kGap;
  }
  row->setScale(std::min(1.0f, kTextWidth / (x - kGap)));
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
