// Notices that the game scene shows one after the other. Those with `values` survive a restart.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <tuple>
#include <variant>

#include "core/Contract.h"

struct ComebackBonusNotify {
  int gold = 0, coupon = 0;
  auto values() { return std::tie(gold, coupon); }
};
struct DailyBonusNotify {
  int day = 0, bestDay = 0, gold = 0, coupon = 0, nextGold = 0, nextCoupon = 0, nextCouponDay = 0;
  auto values() { return std::tie(day, bestDay, gold, coupon, nextGold, nextCoupon, nextCouponDay); }
};
struct GameEvaluateNotify {  // offers coupons for rating the game
  int coupon = 0;
};
struct GameEvaluateResultNotify {
  int64_t coupon = 0;
  auto values() { return std::tie(coupon); }
};
struct GiftNotify {
  int kind = GiftType::Gold;
  std::string title, message, userId, nickname, date;
  int objectNo = 0, count = 0;
  bool fromAdmin = false;
  auto values() { return std::tie(kind, title, message, userId, nickname, date, objectNo, count, fromAdmin); }
};
struct CrewRejectNotify {
  std::string userId, nickname, date;
  auto values() { return std::tie(userId, nickname, date); }
};
struct CrewCompleteNotify {
  std::string userId, nickname;
  int objectNo = 0;
  int64_t gold = 0, xp = 0;
  std::string date;
  auto values() { return std::tie(userId, nickname, objectNo, gold, xp, date); }
};
struct FriendAddNotify {
  std::string userId, nickname;
};
struct LevelupNotify {
  int level = 0;
  int64_t gold = 0, coupon = 0;
  auto values() { return std::tie(level, gold, coupon); }
};
struct UnlockObjectNotify {
  int objectNo = 0;
  auto values() { return std::tie(objectNo); }
};
struct MissionClearNotify {
  int no = 0;
  int64_t xp = 0, gold = 0, coupon = 0;
  auto values() { return std::tie(no, xp, gold, coupon); }
};
struct MissionClearStoryNotify {
  int no = 0;
  auto values() { return std::tie(no); }
};
struct MissionInstantlyOpenNotify {
  int no = 0;
};
struct EventMissionClearNotify {
  int64_t gold = 0, coupon = 0;
  int objectNo = 0, objectCount = 0;
  std::string title, picture;  // empty if the server's answer has none
  auto values() { return std::tie(gold, coupon, objectNo, objectCount, title, picture); }
};
struct AwardClearNotify {
  int no = 0, level = 0, targetCount = 0;
  int64_t xp = 0, gold = 0;
  int objectNo = 0;
  auto values() { return std::tie(no, level, targetCount, xp, gold, objectNo); }
};
struct ItemLackNotify {};
struct FreeCouponRewardNotify {
  int64_t coupon = 0;
  auto values() { return std::tie(coupon); }
};
struct TodayFriendNotify {};
struct AddFriendsNotify {};
// Thanks the player for a purchase that the server credited while another player used this device.
struct PurchaseNotify {
  auto values() { return std::tie(); }
};
struct Prize {  // from a mini-game
  enum Kind { kNone, kGold, kXp, kCoupons, kObject };
  int kind = kNone, amount = 0, objectNo = 0;
  auto values() { return std::tie(kind, amount, objectNo); }
};

// The settings store the index of a type in this list, so add new types at the end.
using Notify =
    std::variant<ComebackBonusNotify, DailyBonusNotify, GameEvaluateNotify, GameEvaluateResultNotify,
                 GiftNotify, CrewRejectNotify, CrewCompleteNotify, FriendAddNotify, LevelupNotify,
                 UnlockObjectNotify, MissionClearNotify, MissionClearStoryNotify, MissionInstantlyOpenNotify,
                 EventMissionClearNotify, AwardClearNotify, ItemLackNotify, FreeCouponRewardNotify,
                 TodayFriendNotify, AddFriendsNotify, PurchaseNotify, Prize>;

class NotifyManager {
 public:
  static NotifyManager& Instance();

  void add(Notify notify);
  bool isEmpty() const { return queue_.empty(); }
  Notify take();                      // the oldest notice; call only when not empty
  void remove(const Notify& notice);  // call this when a mini-game itself shows the prize
  void clear();                       // does not remove unread notices from the settings

  // Stores a notice for another player of this device.
  void keepFor(const std::string& userId, const Notify& notice);
  void addUnread();  // adds the current player's unread notices from the settings
  bool isUnread(const Notify& notice) const;
  void setRead(const Notify& notice);

  // How many rewards are ready. `Game::checkNotify` collects them, except `dailySubMissions`: the player
  // collects those in DailyMissionDescWindow.
  int missions = 0, awards = 0, dailySubMissions = 0, eventMissions = 0;

 private:
  std::deque<Notify> queue_;
};
