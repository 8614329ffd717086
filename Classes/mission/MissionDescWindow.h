// Shows a mission with its progress and rewards.
#pragma once

#include <json/value.h>

#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class MissionData;

struct MissionProgress {
  // `coupon` is the price of finishing the mission immediately.
  int no = 0, state = 0, count = 0, total = 0, coupon = 0;
  int rewardXp = 0, rewardGold = 0, rewardCoupon = 0;
};

class MissionDescWindow : public ButtonWindow {
 public:
  enum { kComplete = 1, kGo = 2 };
  static MissionDescWindow* create(const MissionProgress& progress);
  bool init(const MissionProgress& progress);
  int getNo() const { return progress_.no; }
  void onEnter() override;
  void onExit() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  Node* createDescription() const;
  Node* createTarget() const;
  bool hasButtons() const;
  void addTargetButtons();
  void addRewards();
  void finishNow();
  void finished(int result, const Json::Value& answer);
  FixedSheet sheet_{"images/missiondesc.plist"};
  MissionProgress progress_;
  const MissionData* mission_ = nullptr;
  bool goesOn_ = false;  // whether the button `kGo` leads to an object that the player has, not to the shop
};
