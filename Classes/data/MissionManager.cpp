#include "data/MissionManager.h"

#include <utility>

std::unique_ptr<Mission> Mission::create(int no, int state) {
  auto mission = std::make_unique<Mission>();
  mission->no_ = no;
  mission->state_ = state;
  return mission;
}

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

void MissionManager::setMissionArray(std::vector<std::unique_ptr<Mission>> missions) {
  clearList();
  missions_ = std::move(missions);
  for (const auto& mission : missions_) seen_.push_back(mission->getNo());
}

void MissionManager::addMission(std::unique_ptr<Mission> mission) {
  int no = mission->getNo();
  if (std::find(seen_.begin(), seen_.end(), no) != seen_.end()) return;
  seen_.push_back(no);
  added_.push_back(mission.get());
  missions_.push_back(std::move(mission));
  notify();
}

void MissionManager::removeMission(Mission* mission) {
  auto place =
      std::find_if(missions_.begin(), missions_.end(), [=](auto& entry) { return entry.get() == mission; });
  if (!mission || place == missions_.end()) return;
  removed_.push_back(std::move(*place));
  missions_.erase(place);
  notify();
}

Mission* MissionManager::getMissionByNo(int no) const {
  for (const auto& mission : missions_) {
    if (mission->getNo() == no) return mission.get();
  }
  return nullptr;
}

void MissionManager::notify() {
  // Taken out first: an observer may change the list again, which reports by itself.
  MissionList added = std::exchange(added_, {});
  auto leaving = std::exchange(removed_, {});
  MissionList removed;
  for (const auto& mission : leaving) removed.push_back(mission.get());
  observers_.notify([&](IMissionListObserver* observer) { observer->onMissionUpdate(added, removed); });
}

void MissionManager::clear() {
  observers_.clear();
  clearList();
}

void MissionManager::clearList() {
  added_.clear();
  removed_.clear();
  seen_.clear();
  missions_.clear();
}

DailySubMission* DailyMission::findSubMission(int subNo) {
  for (DailySubMission& sub : subMissions) {
    if (sub.no == subNo) return &sub;
  }
  return nullptr;
}

bool DailyMission::isClear() const {
  return std::all_of(subMissions.begin(), subMissions.end(),
                     [](const DailySubMission& sub) { return sub.state == DailySubMission::kCleared; });
}

DailyMissionManager& DailyMissionManager::Instance() {
  static DailyMissionManager manager;
  return manager;
}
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
