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
  float getOrderDelay() const;                    // how long it stands at the counter
  FixedObjectTable* getTable() const;             // where it eats, or is about to; null before and after
  bool isUsing(const FixedObject* object) const;  // its counter, its chair or its table
  void vanish();                                  // frees its counter and chair, and is removed
  // Begins in the middle of a meal, which costs the player no food. False without a free chair or a dish.
  bool beginAtTable();

 protected:
  void arrived() override;

 private:
  void stateStep(float elapsed);
  void enter();
  void goToCounter();
  void order();
  bool buyFood();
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
  int meal_ = 0, tip_ = 0;  // the dish on the table, and the gold for it
  bool hasFood_ = false, hasEaten_ = false;
};
