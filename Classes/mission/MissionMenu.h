// The mission icons at the left edge of the screen.
#pragma once

#include <vector>

#include "data/MissionManager.h"
#include "ui/ListLayer.h"

class MissionMenu : public BaseLayer, public IMissionListObserver {
 public:
  static MissionMenu* create(const Callback<void(int missionNo)>& touched);
  ~MissionMenu() override;
  using BaseLayer::init;
  bool init(const Callback<void(int missionNo)>& touched);
  void onMissionUpdate(const MissionList& added, const MissionList& removed) override;
  void touch_result(Node* item) override { touched_(item->getTag()); }
  void onEnter() override;
  void onExit() override;

 private:
  void fill();
  Node* add(Mission* mission);
  void showWaiting(float elapsed);
  Callback<void(int)> touched_;
  Ptr<ListLayer> list_;
  std::vector<int> waiting_;  // numbers of new missions, whose icons will appear together
  bool showsNew_ = false;
};
