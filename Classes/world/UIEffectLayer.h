// A layer above the HUD, in which picked-up rewards fly to the player's gold, level or items.
#pragma once

#include "engine/scene/Layer.h"

class DropObject;

class UIEffectLayer : public Layer {
 public:
  static UIEffectLayer* create();
  void insertDropObject(DropObject* drop, const Point& worldStart, const Point& worldEnd);

 private:
  void removeDropObject(DropObject* drop);
};
