// The icon of the daily missions, with a mark while a reward waits.
#pragma once

#include "data/MissionManager.h"
#include "engine/ui/Menu.h"

class Sprite;

class DailyMissionMenu : public Node, public IDailyMissionObserver {
 public:
  static DailyMissionMenu* create(const ItemCallback& touched);
  DailyMissionMenu() { DailyMissionManager::Instance().attach(this); }
  ~DailyMissionMenu() override { DailyMissionManager::Instance().detach(this); }
  using Node::init;
  bool init(const ItemCallback& touched);
  void onDailyMissionUpdate(DailyMissionManager::List& missions) override;
  void onDailyMissionUpdateForced(int state, bool hasCompleted) override;

 private:
  Ptr<MenuItem> new_, running_, cleared_;
  Ptr<Sprite> mark_;
};
