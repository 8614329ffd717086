// Outside the restaurant: people who pass by, and the delivery scooters.
#pragma once

#include "world/Character.h"
#include "world/GuestBag.h"

class DeliveryObject;

class Street : public Node {
 public:
  static Street* create(Area* area);
  bool init(Area* area);
  void insertGuest();  // makes one more person pass by
  void onEnter() override;
  void onExit() override;

 private:
  void insertStep(float elapsed);
  Area* area_ = nullptr;
  GuestBag guests_;
};

class ParkingSpot : public Node {
 public:
  static ParkingSpot* create(Area* area);
  bool init(Area* area);
  int getSpace() const { return static_cast<int>(cars_.size()); }
  void setSpace(int cars);         // sets the number of delivery scooters; at most three
  DeliveryObject* getCar() const;  // a scooter that is not out on a delivery, or null

 private:
  void addCar();
  Area* area_ = nullptr;
  std::vector<Ptr<DeliveryObject>> cars_;
};
