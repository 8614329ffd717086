// Decorations, floor tiles and other simple objects. Some give a reward now and then: their state is kRunning
// while the reward waits for the player's touch.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  // Starts the wait for the next reward. `elapsed`: for how many seconds the object has already waited. If
  // `elapsed` is longer than the reward's delay, chance decides when the reward is ready.
  void resetTouchReward(float elapsed = 0);

 protected:
  const char* getSuperAnimStateLabel(int state) const override;

 private:
  void touchRewardStep(float elapsed);
  int64_t readyAt_ = 0;
};
