// Decorations, walls and tiles. Some give a reward to a touch now and then.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  void resetTouchReward(float elapsed = 0);  // the next period begins, or began that long ago
};
