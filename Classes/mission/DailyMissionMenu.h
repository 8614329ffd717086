// The icon of the daily mission, with a mark while a reward can be collected.
#pragma once

#include "data/MissionManager.h"
#include "engine/graphics/Sprite.h"
#include "mission/StateIcon.h"

class DailyMissionMenu : public StateIcon, public IDailyMissionObserver {
 public:
  static DailyMissionMenu* create(const ItemCallback& touched);
  DailyMissionMenu() { DailyMissionManager::Instance().attach(this); }
  ~DailyMissionMenu() override { DailyMissionManager::Instance().detach(this); }
  bool init(const ItemCallback& touched);
  void onDailyMissionUpdate(DailyMissionManager::List& missions) override;
  void onDailyMissionUpdateForced(int state, bool hasCompleted) override;

 private:
  Ptr<Sprite> mark_;
};
