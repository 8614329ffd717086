// A stove, where the owner or a buddy's crew cooks one dish at a time.
#pragma once

#include <vector>

#include "world/FixedObject.h"

class EmpObject;

class FixedObjectCook : public FixedObject {
 public:
  bool init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) override;
  ProcessType getProcessType() const override { return kCook; }
  void setState(int state) override;
  void setCareState(int state) override;
  void setDirection(int direction) override;
  void refresh() override;
  void setGrow(const Growth& growth) override;
  void process(int64_t now) override;

  void startCook(int64_t start, int64_t finish);
  void finishCookForced() { setState(kDone); }
  void resetCook();
  void startCare(int64_t start, int64_t end);  // a buddy's crew cooks
  bool isCareRequestTimeout() const;           // whether the visitor came too late to help with the dish
  int getFoodNo() const { return getData().getFoodNo(); }
  int getTotalOutputCount() const { return getData().getFoodOutput(); }
  int getOutputCount() const {
    return static_cast<int>(int64_t{getTotalOutputCount()} * getCompletePercent() / 100);
  }
  int getMaterialNeed(int material) const;  // for all portions of the dish
  int getInstantlyCompleteCoupon() const;   // the price in coupons for finishing the dish at once
  EmpObject* getEmployee() const { return employee_.get(); }  // a buddy's cook, or null
  std::vector<Point> getFront() const;  // the row of tiles in front of the stove, where a cook stands
  bool isFrontFree() const;

 protected:
  const char* getSuperAnimStateLabel(int state) const override;
  Balloon* createBalloon(BalloonSlot slot) const override;

 private:
  void startEmployeeCook();
  void endEmployeeCook();
  void placeEmployee();
  WeakPtr<EmpObject> employee_;
};
