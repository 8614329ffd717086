// Decorations, and the base of tables, chairs and what covers walls and floors. Some give a reward to a touch
// now and then.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  // Its states: kIdle, kRunning when the reward waits for a touch, kDone while it is being fetched.
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  void resetTouchReward(float elapsed = 0);  // the next period begins, or began that long ago

 protected:
  const char* getSuperAnimStateLabel(int state) const override;

 private:
  void touchRewardStep(float elapsed);
};
