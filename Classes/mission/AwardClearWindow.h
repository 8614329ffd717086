// Shows a medal that the player has won, and the reward for it.
#pragma once

#include "data/NotifyManager.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class AwardClearWindow : public ButtonWindow {
 public:
  static AwardClearWindow* create(const AwardClearNotify& award);
  bool init(const AwardClearNotify& award);
  void onEnter() override;

 private:
  FixedSheet sheet_{"images/awardclear.plist"};
  FixedSheet animation_{"aniImage/ui/awardclear_ani.plist"};
};
