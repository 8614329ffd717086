// Purchases for money, and the base of the screens that sell for money.
#pragma once

#include <string>

// A product that the player has paid for, as the app store reports it.
struct PurchaseInfo {
  int itemNo = 0;
  std::string phone, orderId, productId, data, signature;
  // The game adds the player who paid, and the friend who gets the product as a present.
  std::string payerId = {}, buddyId = {}, buddyName = {};
};

// A screen that sells for money.
class InAppDelegate {
 public:
  virtual ~InAppDelegate() = default;
  // A screen overrides one of the next two functions.
  virtual void onCompletePurchase(const PurchaseInfo& purchase) {
    onCompletePurchase(std::to_string(purchase.itemNo), purchase.productId, purchase.phone, purchase.orderId,
                       purchase.data, purchase.signature);
  }
  virtual void onCompletePurchase(const std::string& itemNo, const std::string& productId,
                                  const std::string& phone, const std::string& orderId,
                                  const std::string& data, const std::string& signature) {}
  virtual void retryCompletePurchaseWithDelay(float seconds) = 0;
};
