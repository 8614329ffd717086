// A buffet with one kind of dish for the guests.
#pragma once

#include "world/FixedObject.h"

class FixedObjectKeepTable : public FixedObject {
 public:
  enum { kEmpty, kStocked, kSoldOut };  // the table's states
  ProcessType getProcessType() const override { return kKeepTable; }
  Sprite* getFood() const { return food_; }  // null when the table is empty
  int getFoodNo() const { return foodNo_; }  // 0 when the table is empty
  int getFoodNum() const { return foodNum_; }
  // A negative `count` takes portions away. To change the dish, call `removeFood` first.
  void addFood(int foodNo, int count);
  void removeFood();
  int foodSellCoupon() const;  // the price of selling all food now

  int getSellFoodNum() const { return sales_.count; }  // sold since the income was last collected
  int getSellFoodTipNum() const { return sales_.tips; }
  void setFoodSell(int count, int tips);
  void addFoodSell(int count, int tips);
  int getSendSellFoodNum() const { return sent_.count; }  // sales whose income is being collected
  int getSendSellFoodTipNum() const { return sent_.tips; }
  void setSendFoodSell(int count, int tips) { sent_ = {count, tips}; }
  static int getMinSellFoodNum();  // sales that are enough for the income balloon
  void showIncome();               // shows the income balloon even for a few sales
  void showBalloon();              // shows the income balloon, or the portions left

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
