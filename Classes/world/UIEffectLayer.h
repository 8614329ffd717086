// Above the HUD: what was picked up flies to its counter.
#pragma once

#include "engine/scene/Layer.h"

class UIEffectLayer : public Layer {
 public:
  static UIEffectLayer* create();
  void insertDropObject(Node* drop, const Point& worldStart, const Point& worldEnd);
};
