#include "Toolkit.h"

#include <algorithm>

#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/ResourcePack.h"
#include "core/ServerDefine.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "popup/BatchHarvestPopups.h"
#include "popup/BonusPopups.h"
#include "popup/GiftPopups.h"
#include "popup/HelpPopups.h"
#include "popup/MissionClearPopups.h"
#include "popup/PicturePopups.h"
#include "popup/RemovalWarnings.h"
#include "popup/TextPopups.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObject.h"

bool ToolkitScreen::init() {
  if (!BaseLayer::init()) return false;
  MenuItem* below = MyView::createEmptyItem(getContentSize(), [this](Node*) { ++this->below; });
  MyView::addChildNode(nullptr, below, {getContentSize().width / 2, getContentSize().height / 2});
  Menu* menu = Menu::create({below});
  addChild(menu);
  addControl(menu);
  ctrBtn(true);
  switches = 0;
  return true;
}

void ToolkitScreen::switchControls(bool enabled) {
  ++switches;
  BaseLayer::switchControls(enabled);
}

void ToolkitScreen::restore(BaseLayer* child) {
  auto* numbered = dynamic_cast<PopupOld*>(child);
  if (auto* popup = dynamic_cast<ButtonWindow*>(child))
    answers.emplace_back(numbered ? numbered->getNo() : 0, popup->getSelectedMenuItemTag());
  if (keepsPopups) return;
  ctrBtn(true);
  removeChild(child);
}

void ToolkitScreen::popupCallback(Popup* popup, int tag) {
  answers.emplace_back(popup->getNo(), tag);
  if (!keepsPopups) popup->removeFromParent();
}

bool ToolkitScreen::onKeyReleased(Key key) {
  if (key == Key::Back) ++backs;
  return key == Key::Back;
}

ToolkitPlay::ToolkitPlay(int language, int width, int height)
    : Play([=] {
        LaunchOptions options = defaults();
        options.width = width;
        options.height = height;
        return options;
      }()) {
  const float wide = 480.0f * static_cast<float>(width) / static_cast<float>(height);
  Director::instance().getView()->setDesignSize({std::min(wide, 900.0f), 480});
  LanguageUtil::Instance().changeCurrentLanguage(language);
  DataManager::destroyInstance();
  for (const char* sheet : {"share", "menushare", "menu", "game", "gametip"}) {
    MyView::AddSpriteFramesWithFile(
        DownFileUtils::Instance().getFixedFullPath(std::string("images/") + sheet + ".plist"));
  }
  newScreen();
}

ToolkitPlay::~ToolkitPlay() {
  screen_ = nullptr;
  DataManager::destroyInstance();
}

void ToolkitPlay::newScreen() {
  Director::instance().replaceScene(Scene::create());
  frame();
  screen_ = make<ToolkitScreen>();
  scene()->addChild(screen_);
  frame();
}

Point ToolkitPlay::middle() const {
  const Size size = Director::instance().getWinSize();
  return {size.width / 2, size.height / 2};
}

std::string textsOutside(Node* root) {
  std::string found;
  for (const Ptr<Node>& child : root->getChildren()) {
    if (!child->isVisible()) continue;
    found += textsOutside(child);
    const auto* label = dynamic_cast<Label*>(child.get());
    if (!label || label->getString().empty()) continue;
    const Rect box = child->getBoundingBox();
    const Size& room = root->getContentSize();
    const float edge = 0.5f;
    // Some languages have taller lines than English, with empty space above and below the letters. Only
    // this space may stick out.
    const float latin = Label::measure("x", label->getFontName(), label->getFontSize()).height;
    const float air = label->getBox() == Size{} ? std::max(edge, (box.size.height - latin) / 2) : edge;
    if (box.minX() < -edge || box.minY() < -air || box.maxX() > room.width + edge ||
        box.maxY() > room.height + air)
      found += "\"" + label->getString() + "\" ";
  }
  return found;
}

namespace {

int cookTableNo() {
  std::vector<int> objects;
  DataManager::Instance().runQuery("SELECT min(no) FROM fixedObjectT WHERE type=9 AND crewEnable>0", objects);
  return objects.at(0);
}

FixedObject* cookTable() {
  RpkCache::sharedRpkCache().addMemFilesWithFile(
      DownFileUtils::Instance().getFluidFullPath("rpk/fixedObject_store_cooktable_a_sam.rpk"));
  FixedObject* table = FixedObject::create(nullptr, nullptr, cookTableNo(), 1, false);
  const int64_t now = MyUtil::gettimeofdaysec();
  table->setGrow({.state = FixedObject::kRunning, .start = now, .end = now + 5400});
  table->process(now);
  table->setCareUser("17", "Grandma Rosa");
  return table;
}

}  // namespace

std::vector<PopupCase> textPopups() {
  using Screen = ToolkitScreen*;
  const std::string name = "Grandma Rosa from the old harbour";
  return {
      {"GuestUser", 104, [](Screen s) { return GuestUserPopup::create(s, s); }},
      {"WithdrawUser", 105, [=](Screen s) { return WithdrawUserPopup::create(s, s, name); }},
      {"WithdrawUserWithRelogin", 106,
       [=](Screen s) { return WithdrawUserWithReloginPopup::create(s, s, name); }},
      {"PurchaseCheck", 107, [](Screen s) { return PurchaseCheckPopup::create(s, s, 101); }},
      {"PurchaseFail", 108, [](Screen s) { return PurchaseFailPopup::create(s, s); }},
      {"FirstPurchaseBonus", 109, [](Screen s) { return FirstPurchaseBonusPopup::create(s, s, 500); }},
      {"NetResultFail", 201, [](Screen s) { return NetResultFailPopup::create(s, s, -12); }},
      {"GoldLack", 300, [](Screen s) { return GoldLackPopup::create(s, s); }},
      {"CouponLack", 301, [](Screen s) { return CouponLackPopup::create(s, s); }},
      {"ItemLack", 303, [](Screen s) { return ItemLackPopup::create(s, s); }},
      {"BuddyFull", 305, [](Screen s) { return BuddyFullPopup::create(s, s, 150); }},
      {"InstallAllGold", 403,
       [](Screen s) { return ObjectAllInstallCheckGoldPopup::create(s, s, 5'000'000'000); }},
      {"InstallAllCoupon", 404, [](Screen s) { return ObjectAllInstallCheckCouponPopup::create(s, s, 12); }},
      {"GiftCoupons", 411, [=](Screen s) { return CouponGiftCompletePopup::create(s, s, name, 30, 1); }},
      {"GiftGold", 414, [=](Screen s) { return CouponGiftCompletePopup::create(s, s, name, 30000, 0); }},
      {"BuddyObjectBuySuccess", 412,
       [](Screen s) { return BuddyObjectBuySuccessPopup::create(s, s, "Pizza oven"); }},
      {"ObjectSellCheck", 413, [](Screen s) { return ObjectSellCheckPopup::create(s, s, cookTableNo()); }},
      {"KeepTableFull", 601, [](Screen s) { return KeepTableFullPopup::create(s, s, 1200, 2, false); }},
      {"KeepTableMaximum", 606, [](Screen s) { return KeepTableFullPopup::create(s, s, 1200, 2, true); }},
      {"CrewUnconfirmed", 803, [=](Screen s) { return CrewUnconfirmedPopup::create(s, s, "17", name); }},
      {"CrewCancel", 812, [](Screen s) { return CrewCancelPopup::create(s, s); }},
      {"CrewRejectCheck", 814, [](Screen s) { return CrewRejectCheckPopup::create(s, s); }},
      {"FreeCouponReward", 906, [](Screen s) { return FreeCouponRewardPopup::create(s, s, 15); }},
      {"CouponUseCheck", 1000, [](Screen s) { return CouponUseCheckPopup::create(s, s, 7); }},
      {"DailyMissionLevelLimit", 1102, [](Screen s) { return DailyMissionLevelLimitPopup::create(s, s, 8); }},
  };
}

std::vector<PopupCase> picturePopups() {
  using Screen = ToolkitScreen*;
  const std::string name = "Grandma Rosa from the old harbour";
  static DailySubMission part{.no = 1, .reward = {.xp = 120, .gold = 1500, .coupon = 2}};
  static DailyMission day{.no = 1, .reward = {.gold = 12000, .coupon = 3}};
  return {
      {"Event", 103,
       [](Screen s) {
         return EventPopup::create(
             s, s,
             Sprite::create(DownFileUtils::Instance().getFixedFullPath("images/event/event_ferrow.png")));
       }},
      {"GrowObjectSellWarning", 405, [](Screen s) { return ObjectRemoveWarningPopup::create(s, s, 405); }},
      {"CookTableSellWarning", 406, [](Screen s) { return ObjectRemoveWarningPopup::create(s, s, 406); }},
      {"KeepTableSellWarning", 407, [](Screen s) { return ObjectRemoveWarningPopup::create(s, s, 407); }},
      {"GrowObjectStoreWarning", 408, [](Screen s) { return ObjectRemoveWarningPopup::create(s, s, 408); }},
      {"CookTableStoreWarning", 409, [](Screen s) { return ObjectRemoveWarningPopup::create(s, s, 409); }},
      {"KeepTableStoreWarning", 410, [](Screen s) { return ObjectRemoveWarningPopup::create(s, s, 410); }},
      {"BatchHarvestLack", 501,
       [](Screen s) {
         ServerDefine::Instance().set({.batchHarvestFillCost = 12,
                                       .batchHarvestFillCount = 5,
                                       .batchHarvestHelpFillCost = 3,
                                       .batchHarvestHelpFillCount = 2});
         return BatchHarvestLackPopup::create(s, s);
       }},
      {"AddBuddyComplete", 807, [=](Screen s) { return AddBuddyCompletePopup::create(s, s, "17", name); }},
      {"CrewTimeout", 813, [](Screen s) { return CrewTimeoutPopup::create(s, s, cookTable()); }},
      {"PromotionGold", 903, [](Screen s) { return PromotionEventRewardPopupGold::create(s, s, 5000); }},
      {"PromotionCoupon", 904, [](Screen s) { return PromotionEventRewardPopupCoupon::create(s, s, 12); }},
      {"PromotionObject", 905,
       [](Screen s) { return PromotionEventRewardPopupObject::create(s, s, cookTableNo(), 2); }},
      {"DailySubMissionClear", 1100, [](Screen s) { return DailySubMissionClearPopup::create(s, s, &part); }},
      {"DailyMissionClear", 1101, [](Screen s) { return DailyMissionClearPopup::create(s, s, &day); }},
  };
}

std::vector<PopupCase> windowPopups() {
  using Screen = ToolkitScreen*;
  const std::string name = "Grandma Rosa from the old harbour";
  return {
      {"ComebackBonus", 0,
       [](Screen) {
         return ComebackBonusPopup::create(ComebackBonusNotify{5000, 3});
       }},
      {"ComebackGold", 0,
       [](Screen) {
         return ComebackBonusPopup::create(ComebackBonusNotify{123456, 0});
       }},
      {"DailyBonus", 0,
       [](Screen) {
         return PopupDailyBonus::create(DailyBonusNotify{.day = 12, .gold = 1500, .coupon = 2});
       }},
      {"Unlock", 0, [](Screen) { return UnlockPopup::create(0, cookTableNo()); }},
      {"GiftGold", 0,
       [=](Screen) {
         return PopupGiftAccept::create(GiftNotify{.userId = "17", .nickname = name, .count = 3000});
       }},
      {"GiftCoupon", 0,
       [=](Screen) {
         return PopupGiftAccept::create(
             GiftNotify{.kind = GiftType::Coupons,
                        .title = "Happy birthday!",
                        .message = "For your new kitchen. See you soon at the pond!",
                        .userId = "17",
                        .nickname = name,
                        .count = 5});
       }},
      {"GiftObject", 0,
       [=](Screen) {
         return PopupGiftAccept::create(GiftNotify{.kind = GiftType::Object,
                                                   .userId = "17",
                                                   .nickname = name,
                                                   .objectNo = cookTableNo(),
                                                   .count = 2});
       }},
      {"CareRequest", 0, [](Screen) { return PopupCareRequest::create(cookTable()); }},
      {"CareAccept", 0, [](Screen) { return PopupCareAccept::create(cookTable()); }},
      {"CrewRequest", 0, [](Screen) { return PopupCrewRequest::create(cookTable()); }},
      {"CrewAccept", 0, [](Screen) { return PopupCrewAccept::create(cookTable()); }},
      {"CrewReject", 0,
       [=](Screen) {
         return PopupCrewReject::create(CrewRejectNotify{"17", name});
       }},
      {"CrewComplete", 0,
       [=](Screen) {
         return PopupCrewComplete::create(CrewCompleteNotify{"17", name, cookTableNo(), 250, 40});
       }},
  };
}

std::vector<PopupCase> tablePopups() {
  std::vector<int> numbers;
  DataManager::Instance().runQuery("SELECT no FROM popupT ORDER BY no", numbers);
  std::vector<PopupCase> cases;
  for (int no : numbers)
    cases.push_back({std::to_string(no), no, [no](ToolkitScreen* s) { return Popup::create(s, s, no); }});
  return cases;
}
