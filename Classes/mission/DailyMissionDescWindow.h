// Shows the daily mission: its tasks with their progress and rewards, and the time that is left.
#pragma once

#include <json/value.h>

#include <vector>

#include "core/Countdown.h"
#include "data/MissionManager.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

constexpr int kDailyMissionNo = 100;  // the number of the only mission in DailyMissionManager

class DailyMissionDescWindow : public ButtonWindow, public IDailyMissionObserver {
 public:
  static DailyMissionDescWindow* create();
  DailyMissionDescWindow();
  ~DailyMissionDescWindow() override;
  using ButtonWindow::init;
  bool init() override;
  void onDailyMissionUpdate(DailyMissionManager::List& missions) override;
  void onDailyMissionUpdateForced(int state, bool hasCompleted) override {}
  void onEnter() override;
  void onExit() override;

 private:
  void receive(int result, const Json::Value& answer);
  void load();
  void countDown(float elapsed);
  void addTask(const DailySubMission& task, float top);
  void addRewards(const MissionReward& reward);
  void collect(int taskNo);
  void collected(int result, const Json::Value& answer);
  void celebrateDay();
  FixedSheet sheet_{"images/missiondesc.plist"};
  Ptr<Node> content_;
  Ptr<Label> time_;
  Countdown dayLeft_{"daily_mission_time"};
  bool counts_ = false;
};
