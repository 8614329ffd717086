// Decorations, floor tiles and other simple objects. Some give a reward now and then: their state is kRunning
// while the reward waits for the player's touch.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  // Starts the wait for the next reward. `elapsed`: how many seconds of the wait have passed already.
  void resetTouchReward(float elapsed = 0);

 protected:
  const char* getSuperAnimStateLabel(int state) const override;

 private:
  void touchRewardStep(float elapsed);
  int64_t readyAt_ = 0;
};
