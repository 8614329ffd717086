// A player's values, such as gold and level. Setting a value tells its observers.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "data/ObserverList.h"

// The groups of values that can be observed. For Gold, an IGoldObserver is added with attachGold, and
// onGoldUpdate is called.
#define USER_GROUPS(GROUP)                                                                            \
  GROUP(AreaLevel, onAreaLevelUpdate, (int farm, int store), (areaLevels_[0], areaLevels_[1]))        \
  GROUP(Gold, onGoldUpdate, (int64_t gold), (gold_))                                                  \
  GROUP(Coupon, onCouponUpdate, (int64_t coupon), (coupon_))                                          \
  GROUP(Level, onLevelUpdate, (int level, int64_t xp), (level_, xp_))                                 \
  GROUP(Material, onMaterialUpdate, (int first, int second, int third, int fourth, int volume),       \
        (materials_[0], materials_[1], materials_[2], materials_[3], storageVolume_))                 \
  GROUP(BatchHarvest, onBatchHarvestUpdate, (int count), (batchHarvestCount_))                        \
  GROUP(Pollution, onPollutionUpdate, (int pollution, int disinfection), (pollution_, disinfection_)) \
  GROUP(Popular, onPopularUpdate, (int maxPopular, int customerTime), (maxPopular_, customerTime_))   \
  GROUP(Crew, onCrewUpdate, (int count, int max), (crewCount_, maxCrewCount_))                        \
  GROUP(Message, onMessageUpdate, (int count), (messageCount_))                                       \
  GROUP(Follower, onFollowerUpdate, (int count), (followerCount_))

#define USER_OBSERVER(Name, operation, parameters, values) \
  class I##Name##Observer {                                \
   public:                                                 \
    virtual ~I##Name##Observer() = default;                \
    virtual void operation parameters = 0;                 \
  };
USER_GROUPS(USER_OBSERVER)
#undef USER_OBSERVER

class User {
 public:
  User() { reset(); }
  virtual ~User() = default;
  User(const User&) = delete;
  User& operator=(const User&) = delete;

  const std::string& getID() const { return id_; }
  const std::string& getNickname() const { return nickname_; }
  int getUserType() const { return userType_; }
  const std::string& getUserKey() const { return userKey_; }
  void setUserKey(const std::string& key) { userKey_ = key; }

  // The values in the answer to a login or visit.
  struct Values {
    std::string id, nickname;
    int userType = 0;
    int64_t gold = 0, coupon = 0, xp = 0;
    int level = 0, maxPopular = 0, customerTime = 0, farmLevel = 0, storeLevel = 0;
    std::array<int, 4> materials{};
    int batchHarvestCount = 0, messageCount = 0, followerCount = 0, crewCount = 0, maxCrewCount = 0;
  };
  bool set(const Values& values);

  void setGold(int64_t gold);
  int64_t getGold() const { return gold_; }
  void setCoupon(int64_t coupon);
  int64_t getCoupon() const { return coupon_; }
  void setLevel(int level);
  int getLevel() const { return level_; }
  void setXp(int64_t xp);
  int64_t getXP() const { return xp_; }
  int64_t getRequiredXp() const;                 // the XP at which the level ends
  void setAreaExpandLevel(int area, int level);  // `area`: 0 farm, 1 restaurant
  int getAreaExpandLevel(int area) const;
  void setMaterialNum(int index, int count);  // `index`: 0 chicken, 1 vegetables, 2 fruit, 3 seafood
  int getMaterialNum(int index) const;
  int getMaterialNumAll() const;
  void setMaterialStorageVolume(int volume);
  void setBatchHarvestCount(int count);
  int getBatchHarvestCount() const { return batchHarvestCount_; }
  void setPollution(int pollution, int disinfection);
  int getPollution() const { return pollution_; }
  int getDisinfection() const { return disinfection_; }
  void setPopular(int maxPopular, int customerTime);
  int getMaxPopular() const { return maxPopular_; }
  int getCustomerTime() const { return customerTime_; }
  void setCrew(int count, int max);
  int getCrewCount() const { return crewCount_; }
  int getMaxCrewCount() const { return maxCrewCount_; }
  bool isCrewEnable() const { return crewCount_ < maxCrewCount_; }
  void setMessageCount(int count);
  void setFollowerCount(int count);

  int64_t getCost(int costType) const;
  void setCost(int costType, int64_t value);
  void addCost(int costType, int64_t change);

  void clearObservers();
  void reset();  // removes the observers too

#define USER_OBSERVING(Name, operation, parameters, values)                                           \
  void attach##Name(I##Name##Observer* observer) { observersOf##Name##_.attach(observer); }           \
  void detach##Name(I##Name##Observer* observer) { observersOf##Name##_.detach(observer); }           \
  void notify##Name() {                                                                               \
    observersOf##Name##_.notify([this](I##Name##Observer* observer) { observer->operation values; }); \
  }
  USER_GROUPS(USER_OBSERVING)
#undef USER_OBSERVING

 private:
  std::string id_, nickname_, userKey_;
  int userType_ = 1;
  int level_ = 0;
  int64_t xp_ = 0, gold_ = 0, coupon_ = 0;
  std::array<int, 2> areaLevels_{};
  int pollution_ = 0, disinfection_ = 0;
  std::array<int, 4> materials_{};
  int storageVolume_ = 0, batchHarvestCount_ = 0, maxPopular_ = 0, customerTime_ = 0;
  int crewCount_ = 0, maxCrewCount_ = 0, messageCount_ = 0, followerCount_ = 0;

#define USER_OBSERVERS(Name, operation, parameters, values) \
  ObserverList<I##Name##Observer> observersOf##Name##_;
  USER_GROUPS(USER_OBSERVERS)
#undef USER_OBSERVERS
};

// The player of this device.
class LoginUser : public User {
 public:
  static LoginUser& Instance();
};
// The buddy whose restaurant the player visits.
class BuddyUser : public User {
 public:
  static BuddyUser& Instance();
};
