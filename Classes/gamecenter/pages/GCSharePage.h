// A story about the game for the player's friends on Facebook, and the rewards for it.
#pragma once

#include <string>

#include "gamecenter/widgets/GCPage.h"

class GCRewardBar;

// The button to share, with the reward bar. It stands around its middle, as wide as a window.
class GCShareBar : public Node {
 public:
  bool Init();

 private:
  void share();
  void posted(int done);
  void counted(const std::string& message);
  Ptr<GCRewardBar> rewards_;
};

class GCFaceBookShareLayer : public GCPage {
 public:
  static GCFaceBookShareLayer* Layer();
  bool Init();
  void Close(Node* sender) override;
};
