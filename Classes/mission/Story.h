// A character tells the player about a mission.
#pragma once

#include "ui/ButtonWindow.h"

class Story : public ButtonWindow {
 public:
  enum Type { kStart, kTutorial, kClear };
  static Story* create(int missionNo, Type type);
  bool init(int missionNo, Type type);
  int getMissionNo() const { return missionNo_; }
  void onEnter() override;

 private:
  int missionNo_ = -1;
};
