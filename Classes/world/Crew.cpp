#include "world/Crew.h"

#include "world/AreaStore.h"

namespace {
// The staff answers when the player has read what the guest says.
constexpr float kSpeakAfter = 1.5f, kAwayTime = 3;
}  // namespace

EmpObject* EmpObject::create(int no, Area* store, Type type) { return make<EmpObject>(no, store, type); }

bool EmpObject::init(int no, Area* store, Type type) {
  if (!ChaObject::init(no, store)) return false;
  type_ = type;
  if (auto* area = dynamic_cast<AreaStore*>(store)) area->attachEmployee(this);
  return true;
}

void EmpObject::setState(int state) {
  ChaObject::setState(state);
  switch (state) {
    case kReady:
      return setLook(kStands);
    case kCook:
      return setLook(kCooks);
    case kNoSell:
      setLook(kHasNothing);
      return startBalloonTextByType(kSayNoSell, kSpeakAfter);
    case kSell:
      setLook(kSells);
      return startBalloonTextByType(kSaySell, kSpeakAfter);
  }
}

DeliveryObject* DeliveryObject::create(int no, Area* store) { return make<DeliveryObject>(no, store); }

bool DeliveryObject::init(int no, Area* store) {
  if (!ChaObject::init(no, store)) return false;
  if (auto* area = dynamic_cast<AreaStore*>(store)) area->attachDelivery(this);
  return true;
}

void DeliveryObject::setState(int state) {
  ChaObject::setState(state);
  getAnimation()->resetCallback();
  switch (state) {
    case kReady:
      return setLook(kStands);
    case kDrivingOut:
      setLook(kDrivesOut);
      getAnimation()->setCallback({this, &DeliveryObject::sectionEnded});
      return playSound();
    case kAway:
      setLook(kIsOut);
      return scheduleOnce(&DeliveryObject::comeBack, kAwayTime);
    case kComingBack:
      setLook(kDrivesBack);
      return getAnimation()->setCallback({this, &DeliveryObject::sectionEnded});
  }
}

void DeliveryObject::sectionEnded() {
  if (getState() == kDrivingOut) setState(kAway);
  if (getState() == kComingBack) setState(kReady);
}

void DeliveryObject::comeBack(float) {
  if (getState() == kAway) setState(kComingBack);
}
