// A story about the game for the player's friends on Facebook, and the rewards for it.
#pragma once

#include <string>

#include "gamecenter/widgets/GCPage.h"

class GCRewardBar;

class GCFaceBookShareLayer : public GCPage {
 public:
  static GCFaceBookShareLayer* Layer();
  bool Init();

 private:
  void share();
  void posted(int done);
  void counted(const std::string& message);
  Ptr<GCRewardBar> rewards_;
};
