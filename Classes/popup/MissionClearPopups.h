// Popups for completed missions and their rewards.
#pragma once

#include <json/value.h>

#include "data/MissionManager.h"
#include "ui/Popup.h"
#include "ui/SheetUse.h"

// The base of the popups below.
class MissionClearPopup : public Popup {
 public:
  void onEnter() override;

 private:
  FixedSheet sheet_{"images/missionclear.plist"};
};

class DailySubMissionClearPopup : public PopupKind<DailySubMissionClearPopup, MissionClearPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const DailySubMission* mission);
};

class DailyMissionClearPopup : public PopupKind<DailyMissionClearPopup, MissionClearPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const DailyMission* mission);
};

void fetchEventMission(const Callback<void(int result, const Json::Value& answer)>& fetched,
                       const Callback<void()>& afterLoss = nullptr);

// Fetches the mission's name, picture and rewards from the server.
class EventMissionClearPopup : public PopupKind<EventMissionClearPopup, MissionClearPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener);
  void onEnter() override;
  void setFestival(const std::string& title, const std::string& picture);  // `picture` is an address
  void setReward(const MissionReward& reward, int objectNo, int objectCount);

 private:
  void sendDataGetEventMissionInfo();
  void parseRecvDataGetEventMissionInfo(int result, const Json::Value& answer);
  enum Kind { kXp, kGold, kCoupon, kObject };
  Node* createRewardItem(Kind kind, int64_t amount, int objectNo = 0);

  Ptr<Label> title_;
  std::vector<Ptr<Node>> rewards_;
};
