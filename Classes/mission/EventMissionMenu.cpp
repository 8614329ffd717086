#include "mission/EventMissionMenu.h"

#include "mission/EventMissionDescWindow.h"

namespace {
enum State { kNew, kRunning };
}

EventMissionMenu* EventMissionMenu::create(const ItemCallback& touched) {
  return make<EventMissionMenu>(touched);
}

bool EventMissionMenu::init(const ItemCallback& touched) {
  return StateIcon::init({"ms_icon_new.png", "eventms_icon.png"}, touched);
}

void EventMissionMenu::onEventMissionUpdate(EventMissionManager::List&) {
  const EventMission* mission = EventMissionManager::Instance().getMissionByNo(kEventMissionNo);
  onEventMissionUpdateForced(mission ? mission->state : -1);
}

void EventMissionMenu::onEventMissionUpdateForced(int state) {
  if (state != kNew && state != kRunning) return setVisible(false);
  show(state);
}
