#include "world/FixedObjectNormal.h"

#include <algorithm>

#include "core/MyUtil.h"
#include "data/DataManager.h"

FixedObject::ProcessType FixedObjectNormal::getProcessType() const {
  return getData().getTouchRewardNo() > 0 ? kTouchReward : kPlain;
}

const char* FixedObjectNormal::getSuperAnimStateLabel(int state) const {
  return state == kRunning ? "event_enable" : state == kDone ? "event" : "ready";
}

void FixedObjectNormal::setTouchRewardEnabled(bool enabled) {
  if (enabled) return resetTouchReward();
  unschedule(&FixedObjectNormal::touchRewardStep);
  setState(kIdle);
}

// When the whole wait has passed already, chance decides whether the reward is ready at once.
void FixedObjectNormal::resetTouchReward(float elapsed) {
  const TouchRewardData* reward = DataManager::Instance().getTouchRewardData(getData().getTouchRewardNo());
  if (!reward) return;
  const int delay = reward->getDelay();
  const bool isOver = elapsed > static_cast<float>(delay);
  const bool ready = isOver && MyUtil::get_rand() % 100 <= reward->getChangeRate();
  const int passed =
      isOver ? MyUtil::get_rand() % std::max(delay, 1) : static_cast<int>(std::max(elapsed, 0.0f));
  readyAt_ = MyUtil::gettimeofdaysec() + delay - passed;
  unschedule(&FixedObjectNormal::touchRewardStep);
  setState(ready ? kRunning : kIdle);
  if (!ready) schedule(&FixedObjectNormal::touchRewardStep, 1);
}

void FixedObjectNormal::touchRewardStep(float) {
  if (MyUtil::gettimeofdaysec() < readyAt_) return;
  unschedule(&FixedObjectNormal::touchRewardStep);
  if (getState() == kIdle) setState(kRunning);
}
