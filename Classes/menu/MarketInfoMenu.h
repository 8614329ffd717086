// Tells all about a thing before it is bought. When this window ends with kBuy, the market buys it.
#pragma once

#include "menu/MarketProduct.h"
#include "ui/ButtonWindow.h"

class MarketInfoMenu : public ButtonWindow {
 public:
  enum { kCancel, kBuy };
  static MarketInfoMenu* create(const MarketProduct& product);  // an object or an expansion
  static MarketInfoMenu* createForPrize(int objectNo);          // with nothing to pay
  bool init(const MarketProduct& product, bool isPrize = false);

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  struct Facts;
  Node* createLeft(const Facts& facts) const;
  Node* createRight(const Facts& facts) const;
  void addCrew(int gold, int xp);
  int coupons_ = 0;  // its price, when it is paid with them
};
