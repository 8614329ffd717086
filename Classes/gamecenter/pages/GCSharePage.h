// Shares a story about the game with the player's friends on Facebook, and shows the rewards for it.
#pragma once

#include <string>

#include "gamecenter/widgets/GCPage.h"

class GCRewardBar;

// A bar that shows the next reward for sharing, and has the button to share a story.
class GCShareBar : public Node {
 public:
  bool Init();

 private:
  void share();
  void requestReward(int done);
  void showCounted(const std::string& message);
  Ptr<GCRewardBar> rewards_;
};

class GCFaceBookShareLayer : public GCPage {
 public:
  static GCFaceBookShareLayer* Layer();
  bool Init();
  void Close(Node* sender) override;
};
