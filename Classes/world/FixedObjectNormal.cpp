#include "world/FixedObjectNormal.h"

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

// A period that has passed meanwhile has brought its reward, or with some luck another one is under way.
void FixedObjectNormal::resetTouchReward(float elapsed) {
  const TouchRewardData* reward = DataManager::Instance().getTouchRewardData(getData().getTouchRewardNo());
  if (!reward) return;
  const int delay = reward->getDelay();
  const bool ready =
      elapsed > static_cast<float>(delay) && MyUtil::get_rand() % 100 <= reward->getChangeRate();
  readyAt_ = MyUtil::gettimeofdaysec() + delay;
  unschedule(&FixedObjectNormal::touchRewardStep);
  setState(ready ? kRunning : kIdle);
  if (!ready) schedule(&FixedObjectNormal::touchRewardStep, 1);
}

void FixedObjectNormal::touchRewardStep(float) {
  if (MyUtil::gettimeofdaysec() < readyAt_) return;
  unschedule(&FixedObjectNormal::touchRewardStep);
  if (getState() == kIdle) setState(kRunning);
}
