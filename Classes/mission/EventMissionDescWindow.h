// The event mission, as the operator tells it: pictures, words, goal, rewards, and a way into the market.
#pragma once

#include <json/value.h>

#include "data/MissionManager.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

constexpr int kEventMissionNo = 100;  // the only one in its store

class EventMissionDescWindow : public ButtonWindow {
 public:
  enum { kShop = 1 };
  static EventMissionDescWindow* create();
  EventMissionDescWindow();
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
  SheetUse sheet_;
  Ptr<Label> time_;
  int64_t end_ = 0;
  int linkType_ = 0, linkNo_ = 0;
};
