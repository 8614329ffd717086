// Missions that are done, with what they bring.
#pragma once

#include <json/value.h>

#include "data/MissionManager.h"
#include "ui/Popup.h"
#include "ui/SheetUse.h"

// Loads the pictures that these popups share, and plays a fanfare.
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

// Asks the server about the event mission that runs now, and tells the player if that fails.
void fetchEventMission(const Callback<void(const Json::Value& answer)>& fetched);

// Opens at once. The mission's name and picture come from the server, but not once another event has begun.
class EventMissionClearPopup : public PopupKind<EventMissionClearPopup, MissionClearPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener);
  void onEnter() override;
  void setReward(const MissionReward& reward, int objectNo, int objectCount);

 private:
  void sendDataGetEventMissionInfo();
  void parseRecvDataGetEventMissionInfo(const Json::Value& answer);
  enum Kind { kXp, kGold, kCoupon, kObject };
  Node* createRewardItem(Kind kind, int64_t amount, int objectNo = 0);

  Ptr<Label> title_;
  std::vector<Ptr<Node>> rewards_;
};
