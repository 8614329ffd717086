// The base of the shops that sell for money. Once the player has paid, the shop tells the server.
#pragma once

#include <vector>

#include "data/Purchase.h"

class BaseLayer;
class ChargeData;

// The price of a product in real money.
struct CashPrice {
  bool inDollars = false;  // false: in the local currency
  float amount = 0;
};
CashPrice priceOf(const ChargeData& item);
void dropUnsold(std::vector<int>& chargeNos);  // removes products that this edition's store doesn't sell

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
  BaseLayer& window_;  // the shop itself: every shop derives from both CashShop and BaseLayer
  const bool gifts_;
  PurchaseInfo purchase_;
  bool retried_ = false;
};
