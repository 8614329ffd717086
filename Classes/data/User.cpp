#include "data/User.h"

#include <numeric>

#include "core/Contract.h"
#include "data/DataManager.h"

LoginUser& LoginUser::Instance() {
  static LoginUser user;
  return user;
}
BuddyUser& BuddyUser::Instance() {
  static BuddyUser user;
  return user;
}

bool User::set(const Values& values) {
  id_ = values.id;
  nickname_ = values.nickname;
  userType_ = values.userType;
  setGold(values.gold);
  setCoupon(values.coupon);
  setLevel(values.level);
  setXp(values.xp);
  setBatchHarvestCount(values.batchHarvestCount);
  setPopular(values.maxPopular, values.customerTime);
  setAreaExpandLevel(0, values.farmLevel);
  setAreaExpandLevel(1, values.storeLevel);
  for (int i = 0; i < 4; ++i) setMaterialNum(i, values.materials[i]);
  setMessageCount(values.messageCount);
  setFollowerCount(values.followerCount);
  setCrew(values.crewCount, values.maxCrewCount);
  return true;
}

void User::setGold(int64_t gold) {
  gold_ = gold;
  notifyGold();
}
void User::setCoupon(int64_t coupon) {
  coupon_ = coupon;
  notifyCoupon();
}
void User::setLevel(int level) {
  level_ = level;
  notifyLevel();
}
void User::setXp(int64_t xp) {
  xp_ = xp;
  notifyLevel();
}
void User::setMaterialStorageVolume(int volume) {
  storageVolume_ = volume;
  notifyMaterial();
}
void User::setBatchHarvestCount(int count) {
  batchHarvestCount_ = count;
  notifyBatchHarvest();
}
void User::setMessageCount(int count) {
  messageCount_ = count;
  notifyMessage();
}
void User::setFollowerCount(int count) {
  followerCount_ = count;
  notifyFollower();
}

void User::setAreaExpandLevel(int area, int level) {
  if (area != 0 && area != 1) return;
  areaLevels_[area] = level;
  notifyAreaLevel();
}
int User::getAreaExpandLevel(int area) const { return area == 0 || area == 1 ? areaLevels_[area] : 0; }

void User::setMaterialNum(int index, int count) {
  if (index < 0 || index > 3) return;
  materials_[index] = count;
  notifyMaterial();
}
int User::getMaterialNum(int index) const { return index < 0 || index > 3 ? 0 : materials_[index]; }
int User::getMaterialNumAll() const { return std::accumulate(materials_.begin(), materials_.end(), 0); }

void User::setPollution(int pollution, int disinfection) {
  pollution_ = pollution;
  disinfection_ = disinfection;
  notifyPollution();
}

void User::setPopular(int maxPopular, int customerTime) {
  if (maxPopular == 0 || customerTime == 0) return;
  maxPopular_ = maxPopular;
  customerTime_ = customerTime;
  notifyPopular();
}

void User::setCrew(int count, int max) {
  crewCount_ = count;
  maxCrewCount_ = max;
  notifyCrew();
}

int64_t User::getRequiredXp() const {
  const LevelData* level = DataManager::Instance().getLevelData(level_);
  return level ? level->getRequiredXp() : 0;
}

int64_t User::getCost(int costType) const {
  return costType == CostType::Gold ? gold_ : costType == CostType::Coupons ? coupon_ : 0;
}
void User::setCost(int costType, int64_t value) {
  if (costType == CostType::Gold) setGold(value);
  if (costType == CostType::Coupons) setCoupon(value);
}
void User::addCost(int costType, int64_t change) { setCost(costType, getCost(costType) + change); }

void User::clearObservers() {
#define CLEAR(Name, operation, parameters, values) observersOf##Name##_.clear();
  USER_GROUPS(CLEAR)
#undef CLEAR
}

void User::reset() {
  clearObservers();
  id_.clear();
  userKey_.clear();
  userType_ = 1;
  level_ = 0;
  xp_ = gold_ = coupon_ = 0;
  areaLevels_ = {1, 1};
  materials_ = {};
  pollution_ = disinfection_ = storageVolume_ = batchHarvestCount_ = 0;
  crewCount_ = maxCrewCount_ = messageCount_ = followerCount_ = 0;
}
