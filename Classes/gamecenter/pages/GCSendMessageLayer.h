// Opens the input pad over the game, so that the player can write one message to another player.
#pragma once

#include <string>

#include "engine/scene/Layer.h"

class GCSendMessageLayer : public Layer {
 public:
  static GCSendMessageLayer* Layer(const std::string& userId);
  bool Init(const std::string& userId);
  void onEnter() override;
  bool onTouchBegan(Touch* touch) override { return true; }
  void ShowResult(int text);
  void Close();

 private:
  std::string userId_;
};
