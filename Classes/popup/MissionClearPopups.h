// Missions that are done, with what they bring.
#pragma once

#include <json/value.h>

#include "data/MissionManager.h"
#include "ui/Popup.h"
#include "ui/SheetUse.h"

// With a fanfare, and the pictures that they share.
class MissionClearPopup : public Popup {
 public:
  MissionClearPopup();
  void onEnter() override;

 private:
  SheetUse sheet_;
};

class DailySubMissionClearPopup : public PopupKind<DailySubMissionClearPopup, MissionClearPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const DailySubMission* mission);
};

class DailyMissionClearPopup : public PopupKind<DailyMissionClearPopup, MissionClearPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const DailyMission* mission);
};

// Opens at once; the mission's name, picture and rewards come from the server.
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
