// A table that keeps one kind of dish for the guests, and counts what they have bought since the last
// settlement.
#pragma once

#include "world/FixedObject.h"

class GoodsObject;

class FixedObjectKeepTable : public FixedObject {
 public:
  ProcessType getProcessType() const override { return kKeepTable; }
  GoodsObject* getFood() const;  // null when the table is empty
  int getFoodNo() const;         // 0 when the table is empty
  int getFoodNum() const;
  void addFood(int foodNo, int count);
  void removeFood();
  int foodSellCoupon() const;  // the price of selling all of it now

  int getSellFoodNum() const;  // sold since the last settlement
  int getSellFoodTipNum() const;
  void setFoodSell(int count, int tips);
  void addFoodSell(int count, int tips);
  int getSendSellFoodNum() const;  // the part of it that is on its way to the server
  int getSendSellFoodTipNum() const;
  void setSendFoodSell(int count, int tips);
  static int getMinSellFoodNum();  // fewer are not settled
};
