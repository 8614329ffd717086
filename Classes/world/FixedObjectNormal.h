// Decorations, and the base class of tables, chairs, wallpaper and floor tiles. Now and then, some give a
// reward when the player touches them.
#pragma once

#include "world/FixedObject.h"

class FixedObjectNormal : public FixedObject {
 public:
  // States of an object with rewards: kIdle without one, kRunning with one to touch, kDone while fetching it.
  ProcessType getProcessType() const override;
  void setTouchRewardEnabled(bool enabled);
  // Starts the wait for the next reward, as if it had begun `elapsed` seconds ago.
  void resetTouchReward(float elapsed = 0);

 protected:
  const char* getSuperAnimStateLabel(int state) const override;

 private:
  void touchRewardStep(float elapsed);
  int64_t readyAt_ = 0;  // when the next reward comes
};
