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
  const auto passed = static_cast<int64_t>(elapsed);
  int64_t start = MyUtil::gettimeofdaysec() - passed;
  bool ready = false;
  if (passed > delay) {
    ready = MyUtil::get_rand() % 100 <= reward->getChangeRate();
    if (!ready) start += passed - (delay > 0 ? MyUtil::get_rand() % delay : 0);
  }
  growStart_ = start;
  growFinish_ = start + delay;
  growRemain_ = delay;
  unschedule(&FixedObjectNormal::touchRewardStep);
  setState(ready ? kRunning : kIdle);
  if (!ready) scheduleOnce(&FixedObjectNormal::touchRewardStep, static_cast<float>(delay));
}

void FixedObjectNormal::touchRewardStep(float) {
  if (getState() == kIdle) setState(kRunning);
}
