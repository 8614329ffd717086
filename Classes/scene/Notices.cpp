#include "scene/Notices.h"

#include "app/AdBrixController.h"
#include "app/GameCenterManager.h"
#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/MissionManager.h"
#include "minigame/MiniGameNote.h"
#include "mission/AwardClearWindow.h"
#include "mission/LevelupMenu.h"
#include "mission/MissionClearWindow.h"
#include "mission/Story.h"
#include "popup/BonusPopups.h"
#include "popup/GiftPopups.h"
#include "popup/HelpPopups.h"
#include "popup/MissionClearPopups.h"
#include "popup/PicturePopups.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "scene/Windows.h"
#include "world/Area.h"

namespace {

constexpr int kTracedLevel = 7;

class NoticeOpener {
 public:
  explicit NoticeOpener(Game& game) : game_(game) {}

  void operator()(const ComebackBonusNotify& n) {
    open(Windows::kComebackBonus, ComebackBonusPopup::create(n));
  }
  void operator()(const DailyBonusNotify& n) { open(Windows::kDailyBonus, PopupDailyBonus::create(n)); }
  void operator()(const GameEvaluateNotify& n) { openRating(101, n.coupon); }
  void operator()(const GameEvaluateResultNotify& n) { openRating(102, n.coupon); }
  void operator()(const GiftNotify& n) { open(Windows::kGift, PopupGiftAccept::create(n)); }
  void operator()(const CrewRejectNotify& n) { open(Windows::kCrewReject, PopupCrewReject::create(n)); }
  void operator()(const CrewCompleteNotify& n) { open(Windows::kCrewComplete, PopupCrewComplete::create(n)); }
  void operator()(const FriendAddNotify& n) {
    show(AddBuddyCompletePopup::create(&game_, &game_, n.userId, n.nickname));
  }
  void operator()(const LevelupNotify& n) {
    open(Windows::kLevelup, LevelupMenu::create(n));
    if (n.level >= kTracedLevel) AdBrixController::levelTime(n.level);
  }
  void operator()(const UnlockObjectNotify& n) {
    open(Windows::kUnlocked, UnlockPopup::create(0, n.objectNo));
  }
  void operator()(const MissionClearNotify& n) {
    if (n.no == MissionNo::Restaurant) {
      game_.setIsStore(true);
      game_.switchAreaWithAction(Area::kStore);
    }
    open(Windows::kMissionClear, MissionClearWindow::create(n));
  }
  void operator()(const MissionClearStoryNotify& n) {
    open(Windows::kClearStory, Story::create(n.no, Story::kClear));
  }
  void operator()(const MissionInstantlyOpenNotify& n) {
    const Mission* mission = MissionManager::Instance().getMissionByNo(n.no);
    if (mission && mission->getState() == 0) return requests::startMission(n.no);
    game_.checkNotify();
  }
  void operator()(const EventMissionClearNotify& n) {
    EventMissionClearPopup* popup = EventMissionClearPopup::create(&game_, &game_);
    if (popup) {
      popup->setFestival(n.title, n.picture);
      popup->setReward({.gold = n.gold, .coupon = n.coupon}, n.objectNo, n.objectCount);
    }
    show(popup);
  }
  void operator()(const AwardClearNotify& n) { open(Windows::kAwardClear, AwardClearWindow::create(n)); }
  void operator()(const ItemLackNotify&) { show(ItemLackPopup::create(&game_, &game_)); }
  void operator()(const FreeCouponRewardNotify& n) {
    show(FreeCouponRewardPopup::create(&game_, &game_, n.coupon));
  }
  void operator()(const PurchaseNotify&) { show(PurchaseThanksPopup::create(&game_, &game_)); }
  void operator()(const Prize& prize) {  // from a mini-game that closed before showing the prize
    constexpr int kTitle = 1806, kOkButton = 1;
    show(make<Popup>(&game_, &game_, 0, DataManager::text(kTitle), prizeText(prize), kOkButton, false));
  }
  void operator()(const TodayFriendNotify&) { GameCenterManager::Instance().goGCTodayFriendPage(&game_); }
  void operator()(const AddFriendsNotify&) { GameCenterManager::Instance().goGCAddFriendsListPage(&game_); }

 private:
  void open(Windows::Tag tag, BaseLayer* window) { game_.windows().open(tag, window); }
  void openRating(int popupNo, int64_t coupons) {
    const PopupData* row = DataManager::Instance().getPopupData(popupNo);
    open(Windows::kRating, row ? PopupOld::create(popupNo, fillText(row->getText(), {coupons})) : nullptr);
  }
  void show(Popup* popup) {
    if (!popup) return game_.checkNotify();
    game_.addChild(popup);
  }
  Game& game_;
};

}  // namespace

void showNotice(Game& game, const Notify& notice) {
  NotifyManager::Instance().setRead(notice);
  std::visit(NoticeOpener(game), notice);
}
