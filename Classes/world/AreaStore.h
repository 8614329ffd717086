// The restaurant: guests buy food at a counter, and eat at a table or take the food away.
#pragma once

#include "world/Area.h"
#include "world/GuestBag.h"

class DeliveryObject;
class EmpObject;
class FixedObjectChair;
class FixedObjectCounter;
class FixedObjectKeepTable;
class FixedObjectTable;
class GuestObject;
class ParkingSpot;
class Street;

class AreaStore : public Area, public IPopularObserver {
 public:
  static void preparePictures();  // starts to load the background pictures
  static AreaStore* create(AreaDelegate* delegate);
  ~AreaStore() override;
  bool init(AreaDelegate* delegate);
  void setState(int state) override;
  void step(float elapsed) override;
  void clear() override;
  void refreshAStarMapAll() override;
  void updateAreaInfo() override;
  void showDecoObjects() override;
  void hideDecoObjects() override;
  void onPopularUpdate(int maxPopular, int customerTime) override;

  // --- Limits for stoves, buffets and crew ---
  int getCookTableCount() const;
  int getMaxCookTableCountAll() const;
  bool isFullCookTable() const { return getCookTableCount() >= getMaxCookTableCountAll(); }
  int getKeepTableCount() const;
  int getMaxKeepTableCountByPopular() const;
  int getMaxKeepTableCountAll() const;
  bool isFullKeepTable() const { return getKeepTableCount() >= getMaxKeepTableCountAll(); }
  int getMaxCrewCount() const;

  // --- The total bonus of the staff of one ObjectKind: chefs, for example, allow more stoves ---
  int getStaffBonus(int kind) const { return staff_[kind - ObjectKind::Manager]; }

  // --- Finding buffets (keep tables) and seats. The result is null when there is none. ---
  FixedObjectKeepTable* findKeepTableHaveFoodRand(int foodNo) const;          // the dish may be sold out
  FixedObjectKeepTable* findKeepTableHaveFoodByTypeRand(int foodType) const;  // the dish is not sold out
  FixedObjectKeepTable* findKeepTableUsedRand() const;  // has any dish, even a sold-out one
  FixedObjectKeepTable* findKeepTableEmptyRand() const;
  FixedObjectTable* findTable(const Point& tile) const;
  FixedObjectChair* findChair(const Point& tile, int direction) const;
  const std::vector<WeakPtr<FixedObjectCounter>>& getEnableCounterArray() const { return counters_; }
  FixedObjectChair* findEatabledChairRand() const;  // at a free table
  bool isReachable(const Point& tile) const;        // guests can walk there from the door
  void addEatableTable(FixedObjectTable* table);    // lets a guest choose this table
  void removeEatableTable(FixedObjectTable* table);

  // --- The tiles through which guests come in and go out; null when objects block the whole door. ---
  struct Door {
    Point outside, inside;
  };
  const Door* getWayIn() const;
  const Door* getWayOut() const;

  // --- The characters in the restaurant ---
  void attachEmployee(EmpObject* employee);
  void attachGuest(GuestObject* guest);
  void attachDelivery(DeliveryObject* delivery);
  void insertGuest();  // a new guest comes in at the door
  void seatGuests();   // adds guests who are already eating, at half of the tables (rounded up) at most
  void removeGuestAll();
  ParkingSpot* getParkingSpot() const { return parkingSpot_; }

 protected:
  void layOut() override;
  ChaObject* findCharObjectContainsTouch(Touch* touch) override;
  void releaseFixedObject(FixedObject* object) override;

 private:
  void layOutDoor();
  void findReachable();
  bool isOpen(const Door& door) const;
  template <class Test>
  FixedObjectKeepTable* findKeepTableRand(Test test) const;

  Door in_, out_;
  PathGrid reachable_;  // kFree where guests can walk
  std::array<int, 6> staff_{};
  float guestInterval_ = 0, guestWait_ = 0;  // seconds
  GuestBag bag_;
  std::vector<WeakPtr<FixedObjectCounter>> counters_;
  std::vector<WeakPtr<FixedObjectTable>> tables_;
  std::vector<WeakPtr<EmpObject>> employees_;
  std::vector<WeakPtr<GuestObject>> guests_;
  std::vector<WeakPtr<DeliveryObject>> deliveries_;
  Ptr<ParkingSpot> parkingSpot_;
  Ptr<Street> street_;
  Ptr<Sprite> door_;
};
