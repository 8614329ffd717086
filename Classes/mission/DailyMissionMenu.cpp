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
  Menu* menu = Menu::create();
  menu->setPosition(0, 0);
  addChild(menu);
  const auto add = [&](const char* picture) {
    MenuItem* item = MyView::createMenuItem(picture, picture, touched);
    item->setScale(0.9f);
    menu->addChild(item);
    return item;
  };
  new_ = add("todayms_icon_new.png");
  running_ = add("todayms_icon_nor.png");
  cleared_ = add("todayms_icon_clear.png");
  mark_ = MyView::createSharedSprite(this, "todayms_mark_clear.png", {0.5f, 0.5f}, {25, 17}, 1);
  onDailyMissionUpdateForced(kNew, false);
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
  new_->setVisible(state == kNew);
  running_->setVisible(state == kRunning || state == kCompleted);
  cleared_->setVisible(state == kCleared);
  mark_->setVisible(hasCompleted);
}
