// A splash picture for a second, then the restaurant.
#pragma once

#include "ui/BaseLayer.h"

class Title : public BaseLayer {
 public:
  static Title* create();
  bool init() override;
  void onEnter() override;
  void goGame();
};
