// Shows a mission that the player has finished, and its reward.
#pragma once

#include "data/NotifyManager.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class MissionClearWindow : public ButtonWindow {
 public:
  static MissionClearWindow* create(const MissionClearNotify& mission);
  bool init(const MissionClearNotify& mission);
  void onEnter() override;
  void onExit() override;

 private:
  FixedSheet sheet_{"images/missionclear.plist"};
  FixedSheet animation_{"aniImage/ui/missionclear_ani.plist"};
};
