#include "data/User.h"

#include <numeric>

#include "core/Contract.h"
#include "data/DataManager.h"

namespace {
template <class Value>
void store(User& user, Value& field, Value value, void (User::*notify)()) {
  field = value;
  (user.*notify)();
}
}  // namespace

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

void User::setGold(int64_t gold) { store(*this, gold_, gold, &User::notifyGold); }
void User::setCoupon(int64_t coupon) { store(*this, coupon_, coupon, &User::notifyCoupon); }
void User::setLevel(int level) { store(*this, level_, level, &User::notifyLevel); }
void User::setXp(int64_t xp) { store(*this, xp_, xp, &User::notifyLevel); }
void User::setMaterialStorageVolume(int volume) {
  store(*this, storageVolume_, volume, &User::notifyMaterial);
}
void User::setBatchHarvestCount(int count) {
  store(*this, batchHarvestCount_, count, &User::notifyBatchHarvest);
}
void User::setMessageCount(int count) { store(*this, messageCount_, count, &User::notifyMessage); }
void User::setFollowerCount(int count) { store(*this, followerCount_, count, &User::notifyFollower); }

void User::setAreaExpandLevel(int area, int level) {
  if (area == 0 || area == 1) store(*this, areaLevels_[area], level, &User::notifyAreaLevel);
}
int User::getAreaExpandLevel(int area) const { return area == 0 || area == 1 ? areaLevels_[area] : 0; }

void User::setMaterialNum(int index, int count) {
  if (index >= 0 && index <= 3) store(*this, materials_[index], count, &User::notifyMaterial);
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
