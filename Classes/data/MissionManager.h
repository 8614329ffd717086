// The player's missions, daily missions and event missions, as the game server reports them.
#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>

#include "data/ReportedList.h"

class IMissionObserver {
 public:
  virtual ~IMissionObserver() = default;
  virtual void onUpdate(int state) = 0;
};

class Mission : public Ref {
 public:
  static Mission* create(int no, int state = 0);  // state 0: the player has not started it yet
  bool init(int no, int state);
  int getNo() const { return no_; }
  int getState() const { return state_; }
  void setState(int state);
  void notify();
  void attach(IMissionObserver* observer) { observers_.attach(observer); }
  void detach(IMissionObserver* observer) { observers_.detach(observer); }

 private:
  int no_ = 0, state_ = 0;
  ObserverList<IMissionObserver> observers_;
};

using MissionList = std::vector<Mission*>;

class IMissionListObserver {
 public:
  virtual ~IMissionListObserver() = default;
  // Removed missions live until the end of the frame.
  virtual void onMissionUpdate(const MissionList& added, const MissionList& removed) = 0;
};

class MissionManager
    : public ReportedList<Mission, IMissionListObserver, &IMissionListObserver::onMissionUpdate> {
 public:
  static MissionManager& Instance();
  void setMissionArray(List missions);           // tells no observers
  void addMission(const Ptr<Mission>& mission);  // ignores a mission that is or was in the list
  void removeMissionByNo(int no) { remove(getMissionByNo(no)); }
  Mission* getMissionByNo(int no) const;  // null for a mission that is not listed
  bool isMission(int no) const { return getMissionByNo(no) != nullptr; }
  void clear();  // removes the observers too
  void clearList() { setMissionArray({}); }

 private:
  std::set<int> seen_;
};

struct MissionReward {
  int64_t xp = 0, gold = 0, coupon = 0;
};

struct DailySubMission {
  static constexpr int kCleared = 3;
  int no = 0, state = 0, targetCount = 0, targetTotal = 0;
  MissionReward reward;
};

struct DailyMission {
  int no = 0, state = 0;
  MissionReward reward;
  std::vector<DailySubMission> subMissions;
  DailySubMission* findSubMission(int no);
  bool isClear() const;
};

struct EventMission {
  int no = 0;
  std::string iconImageUrl, tableImageUrl;
  int markType = 0, npcType = 0;
  std::string title, desc;
  int marketLinkType = 0, marketLinkNo = 0;
  int state = 0, targetCount = 0, targetTotal = 0;
  int64_t startTimeSec = 0, endTimeSec = 0;  // by the server's clock
  MissionReward reward;
  int rewardObjectNo = 0, rewardObjectNum = 0;
};

// The daily missions or the event missions. Call `notify` after changing a mission's fields.
template <class Entry, class Observer, void (Observer::*changed)(std::vector<std::unique_ptr<Entry>>&)>
class MissionStore {
 public:
  using List = std::vector<std::unique_ptr<Entry>>;
  void addMission(Entry mission) {
    list_.push_back(std::make_unique<Entry>(std::move(mission)));
    notify();
  }
  Entry* getMissionByNo(int no) const {
    for (const auto& mission : list_) {
      if (mission->no == no) return mission.get();
    }
    return nullptr;
  }
  bool isMission(int no) const { return getMissionByNo(no) != nullptr; }
  void removeMissionByNo(int no) {
    for (auto place = list_.begin(); place != list_.end(); ++place) {
      if ((*place)->no != no) continue;
      Ended<std::unique_ptr<Entry>>::keep(std::move(*place));
      list_.erase(place);
      return notify();
    }
  }
  List& getList() { return list_; }
  void notify() {
    observers_.notify([this](Observer* observer) { (observer->*changed)(list_); });
  }
  void attach(Observer* observer) { observers_.attach(observer); }
  void detach(Observer* observer) { observers_.detach(observer); }
  void clearList() { Ended<List>::keep(std::exchange(list_, {})); }
  void clear() {
    observers_.clear();
    clearList();
  }

 protected:
  ObserverList<Observer> observers_;

 private:
  List list_;
};

class IDailyMissionObserver {
 public:
  virtual ~IDailyMissionObserver() = default;
  virtual void onDailyMissionUpdate(std::vector<std::unique_ptr<DailyMission>>& missions) = 0;
  // `state` is the daily mission's state, or -1 to hide its icon. `hasCompleted`: a reward can be collected.
  virtual void onDailyMissionUpdateForced(int state, bool hasCompleted) = 0;
};

class DailyMissionManager
    : public MissionStore<DailyMission, IDailyMissionObserver, &IDailyMissionObserver::onDailyMissionUpdate> {
 public:
  static DailyMissionManager& Instance();
  void notifyForced(int state, bool hasCompleted);
  int getEnabledLevel() const { return enabledLevel_; }  // daily missions start at this level
  void setEnabledLevel(int level) { enabledLevel_ = level; }

 private:
  int enabledLevel_ = 0;
};

class IEventMissionObserver {
 public:
  virtual ~IEventMissionObserver() = default;
  virtual void onEventMissionUpdate(std::vector<std::unique_ptr<EventMission>>& missions) = 0;
  virtual void onEventMissionUpdateForced(int state) = 0;
};

class EventMissionManager
    : public MissionStore<EventMission, IEventMissionObserver, &IEventMissionObserver::onEventMissionUpdate> {
 public:
  static EventMissionManager& Instance();
  void notifyForced(int state);
};
