/*
 * Keeps the player's missions, daily missions and event missions, and passes their changes to
 * observers. A mission announces its own state, while the managers announce changes to their lists
 * and forced updates.
 */
#include "data/MissionManager.h"

Mission* Mission::create(int no, int state) { return make<Mission>(no, state); }

bool Mission::init(int no, int state) {
  no_ = no;
  setState(state);
  return true;
}

// Notifies even when the state stays the same.
void Mission::setState(int state) {
  state_ = state;
  notify();
}

void Mission::notify() {
  observers_.notify([this](IMissionObserver* observer) { observer->onUpdate(state_); });
}

MissionManager& MissionManager::Instance() {
  static MissionManager manager;
  return manager;
}

// The numbers are collected before the list is moved away. Starting seen_ afresh lets earlier
// missions be added again, also after clearList().
void MissionManager::setMissionArray(List missions) {
  seen_.clear();
  for (const auto& mission : missions) seen_.insert(mission->getNo());
  replace(std::move(missions));
}

// Removing a mission leaves its number in seen_, so a late report cannot bring it back.
void MissionManager::addMission(const Ptr<Mission>& mission) {
  if (seen_.insert(mission->getNo()).second) add(mission);
}

Mission* MissionManager::getMissionByNo(int no) const {
  for (const auto& mission : getList()) {
    if (mission->getNo() == no) return mission.get();
  }
  return nullptr;
}

void MissionManager::clear() {
  forgetObservers();
  clearList();
}

// The pointer is valid only until subMissions grows or shrinks.
DailySubMission* DailyMission::findSubMission(int subNo) {
  for (DailySubMission& sub : subMissions) {
    if (sub.no == subNo) return &sub;
  }
  return nullptr;
}

// True for an empty list as well.
bool DailyMission::isClear() const {
  return std::all_of(subMissions.begin(), subMissions.end(),
                     [](const DailySubMission& sub) { return sub.state == DailySubMission::kCleared; });
}

DailyMissionManager& DailyMissionManager::Instance() {
  static DailyMissionManager manager;
  return manager;
}
// Passes the values on without storing them or changing any mission.
void DailyMissionManager::notifyForced(int state, bool hasCompleted) {
  observers_.notify([=](IDailyMissionObserver* o) { o->onDailyMissionUpdateForced(state, hasCompleted); });
}

EventMissionManager& EventMissionManager::Instance() {
  static EventMissionManager manager;
  return manager;
}
void EventMissionManager::notifyForced(int state) {
  observers_.notify([=](IEventMissionObserver* observer) { observer->onEventMissionUpdateForced(state); });
}
