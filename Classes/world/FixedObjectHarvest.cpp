#include "world/FixedObjectHarvest.h"

#include "core/Marrowgate3.h"
#include "world/Balloon.h"

FixedObjectHarvest::FixedObjectHarvest() : own_(!Marrowgate3::isVisiting()) {
  if (own_) LoginUser::Instance().attachBatchHarvest(this);
}
FixedObjectHarvest::~FixedObjectHarvest() {
  if (own_) LoginUser::Instance().detachBatchHarvest(this);
}

void FixedObjectHarvest::refresh() {
  FixedObject::refresh();
  const bool shows = own_ && getIsInstalled();
  if (shows == (getBalloon(kCount) != nullptr)) return;
  if (!shows) return endBalloon(kCount);
  startBalloon(kCount);
  onBatchHarvestUpdate(LoginUser::Instance().getBatchHarvestCount());
}

void FixedObjectHarvest::onBatchHarvestUpdate(int count) {
  if (Balloon* balloon = getBalloon(kCount)) balloon->setNum(count);
}

Balloon* FixedObjectHarvest::createBalloon(BalloonSlot slot) const {
  return slot == kCount ? Balloon::createCount("balloon_harvest.png") : FixedObject::createBalloon(slot);
}
