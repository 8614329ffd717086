// The icon of the event mission; it goes when there is none.
#pragma once

#include "data/MissionManager.h"
#include "engine/ui/Menu.h"

class EventMissionMenu : public Node, public IEventMissionObserver {
 public:
  static EventMissionMenu* create(const ItemCallback& touched);
  EventMissionMenu() { EventMissionManager::Instance().attach(this); }
  ~EventMissionMenu() override { EventMissionManager::Instance().detach(this); }
  using Node::init;
  bool init(const ItemCallback& touched);
  bool isNew() const { return new_->isVisible(); }
  void onEventMissionUpdate(EventMissionManager::List& missions) override;
  void onEventMissionUpdateForced(int state) override;

 private:
  Ptr<MenuItem> new_, running_;
};
