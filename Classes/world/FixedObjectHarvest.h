// The harvest house, which harvests the whole farm at once.
#pragma once

#include "data/User.h"
#include "world/FixedObject.h"

class FixedObjectHarvest : public FixedObject, public IBatchHarvestObserver {
 public:
  FixedObjectHarvest();
  ~FixedObjectHarvest() override;
  ProcessType getProcessType() const override { return kHarvestBuilding; }
  void refresh() override;
  void onBatchHarvestUpdate(int count) override;

 protected:
  Balloon* createBalloon(BalloonSlot slot) const override;

 private:
  const bool own_;
};
