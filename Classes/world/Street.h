// Outside the restaurant: people who pass by, and the delivery cars.
#pragma once

#include "world/Character.h"
#include "world/GuestBag.h"

class DeliveryObject;

// The street runs along the two lower sides of the area and turns at the corner between them.
class Street : public Node {
 public:
  static Street* create(Area* area);
  bool init(Area* area);
  void insertGuest();  // one more person passes by
  void onEnter() override;
  void onExit() override;

 private:
  void insertStep(float elapsed);
  Area* area_ = nullptr;  // the parent
  GuestBag guests_;
};

class ParkingSpot : public Node {
 public:
  static ParkingSpot* create(Area* area);
  bool init(Area* area);
  int getSpace() const { return static_cast<int>(cars_.size()); }
  void setSpace(int cars);         // three at the most
  DeliveryObject* getCar() const;  // a parked car, or null

 private:
  void addCar();
  Area* area_ = nullptr;  // the parent
  std::vector<Ptr<DeliveryObject>> cars_;
};
