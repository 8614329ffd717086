// Describes a product of the market, or a prize. The window ends with kBuy if the player wants to buy.
#pragma once

#include "menu/MarketProduct.h"
#include "ui/ButtonWindow.h"

class MarketInfoMenu : public ButtonWindow {
 public:
  enum { kCancel, kBuy };
  // The type of `product` must be kObject or kExpand.
  static MarketInfoMenu* create(const MarketProduct& product);
  static MarketInfoMenu* createForPrize(int objectNo);  // shows no price
  bool init(const MarketProduct& product, bool isPrize = false);

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  struct Facts;
  Node* createLeft(const Facts& facts) const;
  Node* createRight(const Facts& facts) const;
  void addCrew(int gold, int xp);
  int coupons_ = 0;
};
