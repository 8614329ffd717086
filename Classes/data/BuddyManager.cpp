#include "data/BuddyManager.h"

#include <utility>

bool UserInfo::init(const std::string& id, const std::string& nickname, int type, int relation,
                    bool careEnable, bool crewEnable) {
  id_ = id;
  nickname_ = nickname;
  type_ = type;
  relation_ = relation;
  careEnable_ = careEnable;
  crewEnable_ = crewEnable;
  return true;
}

std::unique_ptr<BuddyInfo> BuddyInfo::create(const std::string& id, const std::string& nickname, int type,
                                             int relation, bool careEnable, bool crewEnable, bool isNew) {
  auto buddy = std::make_unique<BuddyInfo>();
  buddy->init(id, nickname, type, relation, careEnable, crewEnable);
  buddy->new_ = isNew;
  return buddy;
}

void BuddyInfo::notify() {
  observers_.notify([this](IBuddyObserver* observer) { observer->onBuddyInfoUpdate(this); });
}
void BuddyInfo::setCareEnable(bool enable) { careEnable_ = enable, notify(); }
void BuddyInfo::setCrewEnable(bool enable) { crewEnable_ = enable, notify(); }
void BuddyInfo::setNew(bool isNew) { new_ = isNew, notify(); }
void BuddyInfo::setWithdraw(bool withdrawn) { withdrawn_ = withdrawn, notify(); }
void BuddyInfo::setState(bool careEnable, bool crewEnable, bool isNew) {
  careEnable_ = careEnable;
  crewEnable_ = crewEnable;
  new_ = isNew;
  notify();
}

BuddyManager& BuddyManager::Instance() {
  static BuddyManager manager;
  return manager;
}

void BuddyManager::add(std::vector<std::unique_ptr<BuddyInfo>> buddies) {
  for (auto& buddy : buddies) {
    added_.push_back(buddy.get());
    buddies_.push_back(std::move(buddy));
  }
  notify();
}

void BuddyManager::add(std::unique_ptr<BuddyInfo> buddy) {
  std::vector<std::unique_ptr<BuddyInfo>> one;
  one.push_back(std::move(buddy));
  add(std::move(one));
}

void BuddyManager::remove(BuddyInfo* buddy) {
  auto place =
      std::find_if(buddies_.begin(), buddies_.end(), [=](auto& entry) { return entry.get() == buddy; });
  if (!buddy || place == buddies_.end()) return;
  removed_.push_back(std::move(*place));
  buddies_.erase(place);
  notify();
}

void BuddyManager::set(std::vector<std::unique_ptr<BuddyInfo>> buddies) {
  clearList();
  add(std::move(buddies));
}

BuddyInfo* BuddyManager::get(const std::string& id) const {
  for (const auto& buddy : buddies_) {
    if (buddy->getId() == id) return buddy.get();
  }
  return nullptr;
}

bool BuddyManager::isWithdrawBuddy(const std::string& id) const {
  const BuddyInfo* buddy = get(id);
  return !buddy || buddy->getIsWithdraw();
}

int BuddyManager::getBuddyCount(int type) const {
  return static_cast<int>(
      std::count_if(buddies_.begin(), buddies_.end(), [=](auto& buddy) { return buddy->getType() == type; }));
}

void BuddyManager::notify() {
  // Taken out first: an observer may change the list again, which reports by itself.
  BuddyList added = std::exchange(added_, {});
  auto leaving = std::exchange(removed_, {});
  BuddyList removed;
  for (const auto& buddy : leaving) removed.push_back(buddy.get());
  observers_.notify([&](IBuddyListObserver* observer) { observer->onBuddyListUpdate(added, removed); });
}

void BuddyManager::clear() {
  observers_.clear();
  clearList();
}

void BuddyManager::clearList() {
  added_.clear();
  removed_.clear();
  buddies_.clear();
}
