// Passes purchases from the shop screens to the platform's store, and the store's answers back.
#pragma once

#include <string>
#include <vector>

#include "core/BaseDelegate.h"
#include "data/Purchase.h"

class InAppManager {
 public:
  static InAppManager& Instance();
  // `caller` is the screen in front, `delegate` receives the paid purchase. A gift is for the buddy whom
  // the player is visiting.
  void requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price, bool gift);
  void completePurchaseFromMarket(const PurchaseInfo& purchase);
  void failPurchaseFromMarket();
  // Gives `game` the purchases that no open shop has received.
  void deliverWaiting(InAppDelegate* game);
  // The player's own purchases that were paid but never finished. Gifts are left for `deliverWaiting`.
  std::vector<PurchaseInfo> takeUnfinished();
  // The device's next player gets what this one has paid for but not received.
  void leaveToNextPlayer();
  void resumeUnfinished();  // leaves all unfinished purchases for `deliverWaiting`

 private:
  void enableCaller();
  void wait(const PurchaseInfo& purchase);
  int productNo_ = 0;
  WeakInterface<BaseDelegate> caller_;
  WeakInterface<InAppDelegate> delegate_;
  std::vector<PurchaseInfo> waiting_;
};

class InAppAdaptor {
 public:
  static void RequestPurchase(int productNo, int price, bool gift);
  static void RequestConsume(const std::string& orderId);
  static void RequestCompletePurchase(const PurchaseInfo& purchase);
  static std::vector<PurchaseInfo> GetUncompletePurchaseList();  // paid, but never finished
};
