// The restaurant: guests come in at its door, order at a counter, sit, eat, pay and go.
#pragma once

#include "world/Area.h"

class DeliveryObject;
class EmpObject;
class FixedObjectKeepTable;
class FixedObjectTable;
class GuestObject;
class ParkingSpot;

class AreaStore : public Area, public IPopularObserver {
 public:
  static AreaStore* create(AreaDelegate* delegate);
  ~AreaStore() override;
  bool init(AreaDelegate* delegate);
  void setMapLevel(int level) override;
  void setState(int state) override;
  void step(float elapsed) override;
  void clear() override;
  void refreshAStarMapAll() override;
  void updateAreaInfo() override;
  void showDecoObjects() override;
  void hideDecoObjects() override;
  void onAreaLevelUpdate(int farmLevel, int storeLevel) override;
  void onPopularUpdate(int maxPopular, int customerTime) override;

  // --- How many stoves and keep tables may stand here ---
  int getCookTableCount() const;
  int getMaxCookTableCountAll() const;
  bool isFullCookTable() const { return getCookTableCount() >= getMaxCookTableCountAll(); }
  int getKeepTableCount() const;
  int getMaxKeepTableCountByPopular() const;
  int getMaxKeepTableCountAll() const;
  bool isFullKeepTable() const { return getKeepTableCount() >= getMaxKeepTableCountAll(); }
  int getMaxCrewCount() const;

  // --- Where food and seats are ---
  FixedObjectKeepTable* findKeepTableHaveFoodRand(int foodNo) const;
  FixedObjectKeepTable* findKeepTableHaveFoodByTypeRand(int foodType) const;  // with a portion left
  FixedObjectKeepTable* findKeepTableEmptyRand() const;
  FixedObject* findEnabledCounterRand() const;
  FixedObject* findEatabledChairRand() const;
  void addEatableTable(FixedObject* table);
  void removeEatableTable(FixedObject* table);

  // --- Who is here. The people sign on and off themselves. ---
  void attachEmployee(EmpObject* employee);
  void detachEmployee(EmpObject* employee);
  void attachGuest(GuestObject* guest);
  void detachGuest(GuestObject* guest);
  void attachDelivery(DeliveryObject* delivery);
  void detachDelivery(DeliveryObject* delivery);
  void removeGuestAll();
  ParkingSpot* getParkingSpot() const;

 protected:
  ChaObject* findCharObjectContainsTouch(Touch* touch) override;
};
