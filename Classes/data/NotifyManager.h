// News that the player must see, one after the other, and how many rewards wait to be collected. Answers put
// them in; the game scene shows them.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <variant>

struct ComebackBonusNotify {
  int gold = 0, coupon = 0;
};
struct DailyBonusNotify {
  int day = 0, bestDay = 0, gold = 0, coupon = 0, nextGold = 0, nextCoupon = 0, nextCouponDay = 0;
};
struct GameEvaluateNotify {  // offers coupons for rating the game
  int coupon = 0;
};
struct GameEvaluateResultNotify {
  int64_t coupon = 0;
};
struct GiftNotify {
  enum Kind { kGold = 1, kCoupon, kObject };
  int kind = kGold;
  std::string title, message, userId, nickname, date;
  int objectNo = 0, count = 0;
  bool fromAdmin = false;
};
struct CrewRejectNotify {
  std::string userId, nickname, date;
};
struct CrewCompleteNotify {
  std::string userId, nickname;
  int objectNo = 0;
  int64_t gold = 0, xp = 0;
  std::string date;
};
struct FriendAddNotify {
  std::string userId, nickname;
};
struct LevelupNotify {
  int level = 0;
  int64_t gold = 0, coupon = 0;
};
struct UnlockObjectNotify {
  int objectNo = 0;
};
struct MissionClearNotify {
  int no = 0;
  int64_t xp = 0, gold = 0, coupon = 0;
};
struct MissionClearStoryNotify {
  int no = 0;
};
struct MissionInstantlyOpenNotify {
  int no = 0;
};
struct EventMissionClearNotify {};
struct AwardClearNotify {
  int no = 0, level = 0, targetCount = 0;
  int64_t xp = 0, gold = 0;
  int objectNo = 0;
};
struct ItemLackNotify {};
struct FreeCouponRewardNotify {
  int64_t coupon = 0;
};
struct TodayFriendNotify {};
struct AddFriendsNotify {};

using Notify =
    std::variant<ComebackBonusNotify, DailyBonusNotify, GameEvaluateNotify, GameEvaluateResultNotify,
                 GiftNotify, CrewRejectNotify, CrewCompleteNotify, FriendAddNotify, LevelupNotify,
                 UnlockObjectNotify, MissionClearNotify, MissionClearStoryNotify, MissionInstantlyOpenNotify,
                 EventMissionClearNotify, AwardClearNotify, ItemLackNotify, FreeCouponRewardNotify,
                 TodayFriendNotify, AddFriendsNotify>;

class NotifyManager {
 public:
  static NotifyManager& Instance();

  void add(Notify notify);  // a new level is reported to the platform's game service too
  bool isEmpty() const { return queue_.empty(); }
  Notify take();  // the oldest; only while there is one
  void clear();   // the counts too

  // Cleared, and still to be collected.
  int missions = 0, awards = 0, dailySubMissions = 0, eventMissions = 0;

 private:
  std::deque<Notify> queue_;
};
