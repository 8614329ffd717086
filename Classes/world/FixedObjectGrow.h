// Plots, trees, pens and jetties: they give their material in steps, and more when a buddy tends them.
#pragma once

#include "world/FixedObject.h"

class FixedObjectGrow : public FixedObject {
 public:
  ProcessType getProcessType() const override { return kGrow; }
  void startGrow(int64_t start, int64_t finish);
  void finishGrowForced() { setState(kDone); }
  void resetGrow();
  void startCare(int64_t start, int64_t growEnd);
  int getOutputCount() const;  // what can be harvested now
  int getTotalOutputCount() const;
  int getCompletePercent() const;
  int getInstantlyCompleteCoupon() const;
};
