#include "data/BuddyManager.h"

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

BuddyInfo* BuddyInfo::create(const std::string& id, const std::string& nickname, int type, int relation,
                             bool careEnable, bool crewEnable, bool isNew) {
  return make<BuddyInfo>(id, nickname, type, relation, careEnable, crewEnable, isNew);
}

bool BuddyInfo::init(const std::string& id, const std::string& nickname, int type, int relation,
                     bool careEnable, bool crewEnable, bool isNew) {
  new_ = isNew;
  return init(id, nickname, type, relation, careEnable, crewEnable);
}

void BuddyInfo::notify() {
  observers_.notify([this](IBuddyObserver* observer) { observer->onBuddyInfoUpdate(this); });
}
void BuddyInfo::setCareEnable(bool enable) { setState(enable, crewEnable_, new_); }
void BuddyInfo::setCrewEnable(bool enable) { setState(careEnable_, enable, new_); }
void BuddyInfo::setNew(bool isNew) { setState(careEnable_, crewEnable_, isNew); }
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

void BuddyManager::set(const List& buddies) {
  clearList();
  add(buddies);
}

BuddyInfo* BuddyManager::get(const std::string& id) const {
  for (const auto& buddy : getList()) {
    if (buddy->getId() == id) return buddy.get();
  }
  return nullptr;
}

bool BuddyManager::isWithdrawBuddy(const std::string& id) const {
  const BuddyInfo* buddy = get(id);
  return !buddy || buddy->getIsWithdraw();
}

int BuddyManager::getBuddyCount(int type) const {
  return static_cast<int>(std::count_if(getList().begin(), getList().end(),
                                        [=](auto& buddy) { return buddy->getType() == type; }));
}

void BuddyManager::clear() {
  forgetObservers();
  clearList();
}
