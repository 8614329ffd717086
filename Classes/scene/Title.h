// Shows a splash picture for a second, then opens the game.
#pragma once

#include "ui/BaseLayer.h"

class Title : public BaseLayer {
 public:
  static Title* create();
  bool init() override;
  void onEnter() override;
  void goGame();
};
