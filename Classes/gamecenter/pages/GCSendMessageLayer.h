// One message to one player, straight from the game: only the input pad shows.
#pragma once

#include <string>

#include "engine/scene/Layer.h"

class GCSendMessageLayer : public Layer {
 public:
  static GCSendMessageLayer* Layer(const std::string& userId);
  bool Init(const std::string& userId);
  void onEnter() override;
  bool onTouchBegan(Touch* touch) override { return true; }
  void Say(int text);  // then the player goes back to the game
  void Close();

 private:
  std::string userId_;
};
