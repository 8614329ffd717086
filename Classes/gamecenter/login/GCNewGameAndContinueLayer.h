// The buttons of the login page for a new game, and for a sign-in that continues an old game.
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
