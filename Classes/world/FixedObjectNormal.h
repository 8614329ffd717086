// Decorations, and the base of tables, chairs and what covers walls and floors. Some give a reward to a touch
// now and then.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  // Its states: kIdle, kRunning when the reward waits for a touch, kDone while it is being fetched.
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  // Waits for the next reward. `elapsed` seconds of the wait are over.
  void resetTouchReward(float elapsed = 0);

 protected:
  const char* getSuperAnimStateLabel(int state) const override;

 private:
  void touchRewardStep(float elapsed);
  int64_t readyAt_ = 0;  // the reward
};
