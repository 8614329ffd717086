// A table that keeps one kind of dish for the guests, and counts what they have bought since the last
// settlement.
#pragma once

#include "world/FixedObject.h"

class FixedObjectKeepTable : public FixedObject {
 public:
  enum { kEmpty, kStocked, kSoldOut };  // its states
  ProcessType getProcessType() const override { return kKeepTable; }
  Sprite* getFood() const { return food_; }  // null when the table is empty
  int getFoodNo() const { return foodNo_; }  // 0 when the table is empty
  int getFoodNum() const { return foodNum_; }
  // Adds portions, or with a negative count takes some away. The dish can change only on an empty table.
  void addFood(int foodNo, int count);
  void removeFood();
  int foodSellCoupon() const;  // the price of selling all of it now

  int getSellFoodNum() const { return sales_.count; }  // sold since the last settlement
  int getSellFoodTipNum() const { return sales_.tips; }
  void setFoodSell(int count, int tips);
  void addFoodSell(int count, int tips);
  int getSendSellFoodNum() const { return sent_.count; }  // the part of it that is on its way to the server
  int getSendSellFoodTipNum() const { return sent_.tips; }
  void setSendFoodSell(int count, int tips) { sent_ = {count, tips}; }
  static int getMinSellFoodNum();  // fewer are not settled
  void showIncome();               // offers to settle fewer
  void showBalloon();              // income that can be settled, or how many portions are left

 protected:
  Balloon* createBalloon(BalloonSlot slot) const override;

 private:
  void showFood();
  struct Sales {
    int count = 0, tips = 0;
  };
  Sales sales_, sent_;
  int foodNo_ = 0, foodNum_ = 0;
  Ptr<Sprite> food_;
};
