// A buffet with one kind of dish for the guests.
#pragma once

#include "world/FixedObject.h"

class FixedObjectKeepTable : public FixedObject {
 public:
  enum { kEmpty, kStocked, kSoldOut };  // the table's states
  ProcessType getProcessType() const override { return kKeepTable; }
  Sprite* getFood() const { return food_; }  // null in the state kEmpty
  int getFoodNo() const { return foodNo_; }  // 0 in the state kEmpty
  int getFoodNum() const { return foodNum_; }
  // A negative `count` takes portions away. To change the dish, call `removeFood` first.
  void addFood(int foodNo, int count);
  void removeFood();
  int foodSellCoupon() const;  // the price in coupons for selling all portions at once

  // The portions sold since the player last collected the table's income.
  int getSellFoodNum() const { return sales_.count; }
  int getSellFoodTipNum() const { return sales_.tips; }
  void setFoodSell(int count, int tips);
  void addFoodSell(int count, int tips);
  // The sold portions whose income the player is collecting at the moment, or 0.
  int getSendSellFoodNum() const { return sent_.count; }
  int getSendSellFoodTipNum() const { return sent_.tips; }
  void setSendFoodSell(int count, int tips) { sent_ = {count, tips}; }
  // The number of sold portions at which the income balloon appears. A sold-out table shows it for fewer.
  static int getMinSellFoodNum();
  void showIncome();   // shows the income balloon, however few portions are sold
  void showBalloon();  // shows the income balloon if it is due, else the number of portions left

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
