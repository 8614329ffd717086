// The crew at the stoves, the staff behind the counters, and the delivery scooters.
#pragma once

#include "world/Character.h"

class AreaStore;

class EmpObject : public ChaObject {
 public:
  enum Type { kCrew, kStaff };
  static EmpObject* create(int no, Area* store, Type type);
  bool init(int no, Area* store, Type type);
  Type getType() const { return type_; }
  void setState(int state) override;  // kReady, kCook, kNoSell or kSell

 private:
  Type type_ = kCrew;
};

class DeliveryObject : public ChaObject {
 public:
  static DeliveryObject* create(int no, Area* store);
  bool init(int no, Area* store);
  void deliver() { setState(kDrivingOut); }  // drives away and comes back after a while
  void setState(int state) override;

 private:
  void sectionEnded();
  void comeBack(float elapsed);
};
