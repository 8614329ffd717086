// Objects without a class of their own, such as decorations and floor tiles. Also the base class of tables,
// chairs and wallpaper. Some give a reward now and then. Their state is kIdle until the reward is ready,
// kRunning until the player touches the object, and kDone while the game fetches the reward.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  // Starts the wait for the next reward, as if it had begun `elapsed` seconds ago.
  void resetTouchReward(float elapsed = 0);

 protected:
  const char* getSuperAnimStateLabel(int state) const override;

 private:
  void touchRewardStep(float elapsed);
  int64_t readyAt_ = 0;
};
