// Shows the event mission. Some event missions have a button that leads to what they need: to the shop, or
// to an object that the player has.
#pragma once

#include <json/value.h>

#include "data/MissionManager.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

constexpr int kEventMissionNo = 100;  // the number of the only mission in EventMissionManager

class EventMissionDescWindow : public ButtonWindow {
 public:
  enum { kShop = 1 };
  static EventMissionDescWindow* create();
  using ButtonWindow::init;
  bool init() override;
  int getMarketLinkType() const { return linkType_; }
  int getMarketLinkNo() const { return linkNo_; }
  void onEnter() override;
  void onExit() override;

 private:
  void receive(int result, const Json::Value& answer);
  void showMission(const EventMission& mission);
  void showRewards(const EventMission& mission);
  void countDown(float elapsed);
  FixedSheet sheet_{"images/missiondesc.plist"};
  Ptr<Label> time_;
  int64_t end_ = 0;
  int linkType_ = 0, linkNo_ = 0;
};
