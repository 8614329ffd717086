// Lets a player without an account on this device start a new game, or continue one through Facebook or the
// platform's game service.
#pragma once

#include "engine/scene/Layer.h"

class GCNewGameAndContinueLayer : public Layer {
 public:
  static GCNewGameAndContinueLayer* Layer();
  GCNewGameAndContinueLayer();
  ~GCNewGameAndContinueLayer() override;
  bool init() override;
  void OnNewGame(Node* sender);
  void OnFaceBook(Node* sender);
  void OnGameCenter(Node* sender);
};
