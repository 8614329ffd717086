// Decorations, and the base class of tables, chairs, wallpaper and floor tiles. Now and then, some give a
// reward when the player touches them: their state is kIdle without a reward, kRunning while one can be
// touched, and kDone while the game fetches it.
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
  int64_t readyAt_ = 0;  // when the next reward comes
};
