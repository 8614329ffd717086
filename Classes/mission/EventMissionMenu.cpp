#include "mission/EventMissionMenu.h"

#include "mission/EventMissionDescWindow.h"
#include "ui/MyView.h"

namespace {
enum State { kNew, kRunning };
}

EventMissionMenu* EventMissionMenu::create(const ItemCallback& touched) {
  return make<EventMissionMenu>(touched);
}

bool EventMissionMenu::init(const ItemCallback& touched) {
  Menu* menu = Menu::create();
  menu->setPosition(0, 0);
  addChild(menu);
  const auto add = [&](const char* picture) {
    MenuItem* item = MyView::createMenuItem(picture, picture, touched);
    item->setScale(0.9f);
    menu->addChild(item);
    return item;
  };
  new_ = add("ms_icon_new.png");
  running_ = add("eventms_icon.png");
  running_->setVisible(false);
  return true;
}

void EventMissionMenu::onEventMissionUpdate(EventMissionManager::List&) {
  const EventMission* mission = EventMissionManager::Instance().getMissionByNo(kEventMissionNo);
  onEventMissionUpdateForced(mission ? mission->state : -1);
}

void EventMissionMenu::onEventMissionUpdateForced(int state) {
  if (state != kNew && state != kRunning) return setVisible(false);
  new_->setVisible(state == kNew);
  running_->setVisible(state == kRunning);
}
