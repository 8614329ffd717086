// Writes one message to a player, opened by the game: only the input pad shows.
#pragma once

#include <string>

#include "engine/scene/Layer.h"

class GCSendMessageLayer : public Layer {
 public:
  static GCSendMessageLayer* Layer(const std::string& userId);
  bool Init(const std::string& userId);
  void onEnter() override;
  bool onTouchBegan(Touch* touch) override { return true; }
  void ShowResult(int text);  // the player closes it and is back in the game
  void Close();

 private:
  std::string userId_;
};
