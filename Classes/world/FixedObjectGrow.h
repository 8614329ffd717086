// Plots, trees, pens and jetties. They produce a material, and more of it when a buddy tends them.
#pragma once

#include "world/FixedObject.h"

class FixedObjectGrow : public FixedObject {
 public:
  bool init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) override;
  ProcessType getProcessType() const override { return kGrow; }
  void setState(int state) override;
  void setCareState(int state) override;
  void setGrow(const Growth& growth) override;
  void process(int64_t now) override;

  void startGrow(int64_t start, int64_t finish);
  void finishGrowForced() { setState(kDone); }
  void resetGrow();
  void startCare(int64_t start, int64_t growEnd);
  int getOutputCount() const;  // pieces to harvest now, without the bonus for care
  int getTotalOutputCount() const { return getData().getMaterialOutput(); }
  int getInstantlyCompleteCoupon() const;  // the price in coupons for ripening the rest at once

 protected:
  const char* getSuperAnimStateLabel(int state) const override;
  Balloon* createBalloon(BalloonSlot slot) const override;

 private:
  void setGrowStep(int step);
  int step_ = 0;
};
