// Somebody tells the player what a mission is about.
#pragma once

#include "ui/BaseLayer.h"

class Story : public BaseLayer {
 public:
  enum Type { kStart, kTutorial, kClear };
  static Story* create(int missionNo, Type type);
  using BaseLayer::init;
  bool init(int missionNo, Type type);
  int getMissionNo() const { return missionNo_; }
  void onEnter() override;
  bool onKeyReleased(Key key) override;

 private:
  int missionNo_ = -1;
};
