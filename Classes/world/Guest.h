// A guest: comes in at the door, orders at a counter, eats at a table or takes the food away, and goes.
#pragma once

#include "world/AreaStore.h"
#include "world/Character.h"

class GuestObject : public ChaObject {
 public:
  static GuestObject* create(int no, AreaStore* store);
  ~GuestObject() override;
  bool init(int no, AreaStore* store);
  void setState(int state) override;
  void onEnter() override;
  void onExit() override;

  bool isOrdering() const { return getState() == kRefused || getState() == kServed; }
  float getOrderDelay() const;                    // seconds that the guest stands at the counter
  FixedObjectTable* getTable() const;             // the guest's table, or null
  bool isUsing(const FixedObject* object) const;  // whether `object` is the guest's counter, chair or table
  void vanish();                                  // removes the guest at once
  // Seats a new guest in the middle of a meal. Returns false if there is no free chair or no dish.
  bool beginAtTable();

 protected:
  void arrived() override;

 private:
  void stateStep(float elapsed);
  void enter();
  void goToCounter();
  void order();
  bool buyFood();
  void takeChair(FixedObjectChair* chair);
  void goToTable();
  void sitDown();
  void eat();
  void standUp();
  void leave();
  void goOut();
  void leaveCounter();
  void leaveTable();
  FixedObjectCounter* findCounter() const;
  float getEatDelay() const;

  WeakPtr<AreaStore> store_;
  WeakPtr<FixedObjectCounter> counter_;
  WeakPtr<FixedObjectChair> chair_;
  int meal_ = 0, tip_ = 0;
  bool hasFood_ = false, hasEaten_ = false;
};
