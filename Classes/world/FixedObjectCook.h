// A stove: one dish at a time, cooked by its owner or by a buddy's crew.
#pragma once

#include "world/FixedObject.h"

class EmpObject;

class FixedObjectCook : public FixedObject {
 public:
  ProcessType getProcessType() const override { return kCook; }
  void startCook(int64_t start, int64_t finish);
  void finishCookForced() { setState(kDone); }
  void resetCook();
  void startCare(int64_t start, int64_t end);  // a crew cooks
  bool isCareRequestTimeout() const;           // a crew could no longer finish before the dish is done
  int getFoodNo() const { return getData().getFoodNo(); }
  int getTotalOutputCount() const { return getData().getFoodOutput(); }
  int getCompletePercent() const;
  int getInstantlyCompleteCoupon() const;  // the price of finishing now
};
