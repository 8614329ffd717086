// What all shops do that sell for money: ask the player, let the platform's store take the payment, and have
// the game server record it. In the publisher's edition a refused record is sent once more, 5 s later.
#pragma once

#include <vector>

#include "data/Purchase.h"

class BaseLayer;
class ChargeData;

// What the store asks for a product.
struct CashPrice {
  bool inDollars = false;  // else in the money of the player's country
  float amount = 0;
};
CashPrice priceOf(const ChargeData& item);
void dropUnsold(std::vector<int>& chargeNos);  // removes what the store of this edition doesn't sell

class CashShop : public InAppDelegate {
 public:
  using InAppDelegate::onCompletePurchase;
  void onCompletePurchase(const PurchaseInfo& purchase) override;
  void retryCompletePurchaseWithDelay(float seconds) override;

 protected:
  CashShop(BaseLayer& window, bool gifts) : window_(window), gifts_(gifts) {}
  void askToBuy(int chargeNo);

 private:
  void record();
  BaseLayer& window_;  // the shop itself
  const bool gifts_;
  PurchaseInfo purchase_;
  bool retried_ = false;
};
