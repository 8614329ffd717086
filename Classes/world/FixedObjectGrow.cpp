#include "world/FixedObjectGrow.h"

#include <algorithm>

#include "core/Marrowgate3.h"
#include "core/Rules.h"
#include "core/ServerDefine.h"
#include "engine/base/Value.h"
#include "ui/IconFactory.h"
#include "world/Balloon.h"

namespace {
constexpr int kSteps = 3;  // the stages of a plant: growing, half grown, ready
}  // namespace

bool FixedObjectGrow::init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) {
  if (!FixedObject::init(delegate, area, no, fromStorage)) return false;
  setState(kIdle);
  return true;
}

const char* FixedObjectGrow::getSuperAnimStateLabel(int state) const {
  if (state == kRunning) return step_ == 0 ? "grow" : "grow_2";
  return state == kDone ? "grow_complete" : "ready";
}

void FixedObjectGrow::setGrowStep(int step) {
  step_ = step;
  refresh();
}

void FixedObjectGrow::setState(int state) {
  step_ = state == kDone ? getData().getTotalGrowStep() - 1 : 0;
  FixedObject::setState(state);
  endBalloon(kState);
  if (state == kDone && !Marrowgate3::isVisiting() && getCareState() != kCareRequested) startBalloon(kState);
}

void FixedObjectGrow::setCareState(int state) {
  FixedObject::setCareState(state);
  endBalloon(kAvatar);
  endBalloon(kCareEnable);
  endBalloon(kCareRequest);
  endParticle();
  switch (state) {
    case kCarePossible:
      if (Marrowgate3::isVisiting()) return startBalloon(kCareEnable);
      if (getState() == kDone) startBalloon(kState);
      return;
    case kCareRequested:
      if (!Marrowgate3::isVisiting()) {
        endBalloon(kState);
        return startBalloon(kCareRequest);
      }
      startParticle(ParticleFactory::kCare);
      return startBalloon(kAvatar);
    case kCareRunning:
      startParticle(ParticleFactory::kCare);
      if (Marrowgate3::isVisiting()) return startBalloon(kAvatar);
      if (getState() == kDone) startBalloon(kState);
      return;
    case kCareDone:
      startParticle(ParticleFactory::kCareEnd);
      if (getStateBalloon()) startBalloon(kState);  // a new balloon, which also shows the bonus for care
  }
}

Balloon* FixedObjectGrow::createBalloon(BalloonSlot slot) const {
  if (slot != kState) return FixedObject::createBalloon(slot);
  const int bonus = getCareState() == kCareDone ? getData().getMaterialBonusOutput() : 0;
  return Balloon::createOutput(IconFactory::createMaterialIcon(getData().getMaterialNo(), 0.36f),
                               getOutputCount(), bonus);
}

void FixedObjectGrow::startGrow(int64_t start, int64_t finish) {
  setTimes(start, finish);
  setState(kRunning);
}

void FixedObjectGrow::resetGrow() {
  setTimes(0, 0);
  if (getCareState() == kCareDone) setCareState(kCarePossible);
  setState(kIdle);
}

void FixedObjectGrow::startCare(int64_t start, int64_t growEnd) {
  setTimes(growStart_, growEnd);
  setCareTimes(start, start + ServerDefine::Instance().getCareTimeSec());
  setCareState(kCareRunning);
}

void FixedObjectGrow::process(int64_t now) {
  if (getState() == kRunning) {
    const int steps = getData().getTotalGrowStep();
    const int64_t half = rules::growingTime(getTotalOutputCount(), getData().getMaterialProduceTime()) / 2;
    growRemain_ = std::max<int64_t>(growFinish_ - now, 0);
    if (growRemain_ == 0 && (steps == 1 || steps == kSteps)) {
      setState(kDone);
    } else if (steps == kSteps && step_ == 0 && growRemain_ < half) {
      setGrowStep(1);
    }
  }
  if (getCareState() != kCareRunning) return;
  careRemain_ = careEnd_ - now;
  if (careRemain_ <= 0) setCareState(kCareDone);
}

void FixedObjectGrow::setGrow(const Growth& growth) {
  setTimes(growth.start, growth.end);
  setState(std::clamp<int>(growth.state, kIdle, kDone));
  setCareUser(growth.careUserId, growth.careUserNickname);
  setCareTimes(growth.careStart, growth.careStart + ServerDefine::Instance().getCareTimeSec());
  setCareState(growth.careState);
  if (growRemain_ == 0) setState(kDone);
}

int FixedObjectGrow::getOutputCount() const {
  if (getCompletePercent() >= 100) return getTotalOutputCount();
  return static_cast<int>(rules::grownPieces({growStart_, growFinish_}, growFinish_ - growRemain_,
                                             getTotalOutputCount(), getData().getMaterialProduceTime()));
}

int FixedObjectGrow::getInstantlyCompleteCoupon() const {
  const int missing = getTotalOutputCount() - getOutputCount();
  return Value::toInteger(rules::priceOfRipeness(missing, getData().getMaterialRewardXp()));
}
