// Celebrates a new level, and shows its reward and the objects that it unlocks.
#pragma once

#include <vector>

#include "data/NotifyManager.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class LevelupMenu : public ButtonWindow {
 public:
  static LevelupMenu* create(const LevelupNotify& levelup);
  bool init(const LevelupNotify& levelup);
  void onEnter() override;
  void onExit() override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  void addRewards(const LevelupNotify& levelup);
  void addUnlocked(const std::vector<int>& numbers);
  FixedSheet sheet_{"images/leveluppopup.plist"};
  FixedSheet animation_{"aniImage/ui/levelup_ani.plist"};
};
