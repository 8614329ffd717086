// The icon of the event mission, visible while the mission is new or running.
#pragma once

#include "data/MissionManager.h"
#include "mission/StateIcon.h"

class EventMissionMenu : public StateIcon, public IEventMissionObserver {
 public:
  static EventMissionMenu* create(const ItemCallback& touched);
  EventMissionMenu() { EventMissionManager::Instance().attach(this); }
  ~EventMissionMenu() override { EventMissionManager::Instance().detach(this); }
  bool init(const ItemCallback& touched);
  bool isNew() const { return isShown(0); }
  void onEventMissionUpdate(EventMissionManager::List& missions) override;
  void onEventMissionUpdateForced(int state) override;
};
