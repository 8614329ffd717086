// The restaurant: guests come in at its door, order at a counter, sit, eat, pay and go.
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
  static void preparePictures();  // loads them in the background, for `create`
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

  // --- How many stoves and keep tables may stand here ---
  int getCookTableCount() const;
  int getMaxCookTableCountAll() const;
  bool isFullCookTable() const { return getCookTableCount() >= getMaxCookTableCountAll(); }
  int getKeepTableCount() const;
  int getMaxKeepTableCountByPopular() const;
  int getMaxKeepTableCountAll() const;
  bool isFullKeepTable() const { return getKeepTableCount() >= getMaxKeepTableCountAll(); }
  int getMaxCrewCount() const;

  // --- The bonus of all staff of a kind, placed or in the inventory ---
  int getStaffBonus(int kind) const { return staff_[kind - ObjectKind::Manager]; }

  // --- Where food and seats are; null when there is none ---
  FixedObjectKeepTable* findKeepTableHaveFoodRand(int foodNo) const;          // also an empty stack of it
  FixedObjectKeepTable* findKeepTableHaveFoodByTypeRand(int foodType) const;  // with a portion left
  FixedObjectKeepTable* findKeepTableUsedRand() const;                        // also sold out
  FixedObjectKeepTable* findKeepTableEmptyRand() const;
  FixedObjectTable* findTable(const Point& tile) const;
  FixedObjectChair* findChair(const Point& tile, int direction) const;
  const std::vector<WeakPtr<FixedObjectCounter>>& getEnableCounterArray() const { return counters_; }
  FixedObjectChair* findEatabledChairRand() const;  // at a free table
  bool isReachable(const Point& tile) const;        // from the door
  void addEatableTable(FixedObjectTable* table);    // free for a guest
  void removeEatableTable(FixedObjectTable* table);

  // --- The way in and out. Null when both tiles behind the door are covered. ---
  struct Door {
    Point outside, inside;
  };
  const Door* getWayIn() const;
  const Door* getWayOut() const;

  // --- The characters in the restaurant ---
  void attachEmployee(EmpObject* employee);
  void attachGuest(GuestObject* guest);
  void attachDelivery(DeliveryObject* delivery);
  void insertGuest();  // the next one comes in at the door
  void seatGuests();   // half of the tables are taken when the player comes in, or the only one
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
  PathGrid reachable_;  // the tiles that guests can walk to are free
  std::array<int, 6> staff_{};
  float guestInterval_ = 0, guestWait_ = 0;  // seconds; no guests come with an interval of 0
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
