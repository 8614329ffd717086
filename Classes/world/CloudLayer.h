// Clouds that drift over the farm.
#pragma once

#include "engine/scene/Layer.h"

class CloudLayer : public Layer {
 public:
  static constexpr int kPlain = 1, kRain = 2, kSnow = 3;  // cloud types; 0: a clear sky
  static CloudLayer* create();

  void setCloudType(int type) { type_ = type; }
  void start();
  void reset();  // removes all clouds; no new ones come before the next `start`

 private:
  void createCloud(int type);
  void step(float elapsed);
  void drift(Node* node, float height, float seconds);
  int type_ = 0;
};
