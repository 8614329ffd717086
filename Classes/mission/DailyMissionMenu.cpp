#include "mission/DailyMissionMenu.h"

#include <algorithm>

#include "mission/DailyMissionDescWindow.h"
#include "ui/MyView.h"

namespace {
enum State { kNew, kRunning, kCompleted, kCleared };
}

DailyMissionMenu* DailyMissionMenu::create(const ItemCallback& touched) {
  return make<DailyMissionMenu>(touched);
}

bool DailyMissionMenu::init(const ItemCallback& touched) {
  StateIcon::init({"todayms_icon_new.png", "todayms_icon_nor.png", "todayms_icon_clear.png"}, touched);
  mark_ = MyView::createSharedSprite(this, "todayms_mark_clear.png", {0.5f, 0.5f}, {25, 17}, 1);
  mark_->setVisible(false);
  return true;
}

void DailyMissionMenu::onDailyMissionUpdate(DailyMissionManager::List& missions) {
  if (missions.empty()) return setVisible(false);
  const DailyMission* mission = DailyMissionManager::Instance().getMissionByNo(kDailyMissionNo);
  if (!mission) return;
  const auto& tasks = mission->subMissions;
  onDailyMissionUpdateForced(mission->state,
                             std::any_of(tasks.begin(), tasks.end(), [](const DailySubMission& task) {
                               return task.state == DailySubMission::kCleared - 1;
                             }));
}

void DailyMissionMenu::onDailyMissionUpdateForced(int state, bool hasCompleted) {
  if (state < 0) return setVisible(false);
  show(state < kCompleted ? state : state - 1);  // kCompleted has the same picture as kRunning
  mark_->setVisible(hasCompleted);
}
