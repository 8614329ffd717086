// Passes purchases from the shop screens to the platform's store, and the store's answers back.
#pragma once

#include <string>
#include <vector>

#include "core/BaseDelegate.h"
#include "data/Purchase.h"

class InAppManager {
 public:
  static InAppManager& Instance();
  // Except in the publisher's edition, disables `caller` until the store answers, for 30 seconds at most. A
  // gift is for the buddy whom the player is visiting now, even if the payment comes later.
  void requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price, bool gift);
  void completePurchaseFromMarket(const PurchaseInfo& purchase);
  void failPurchaseFromMarket();
  // Gives `game` the purchases that no open shop has received.
  void deliverWaiting(InAppDelegate* game);
  // Returns the player's purchases that were paid but never finished. Keeps all gifts, and the purchases of
  // other players, for `deliverWaiting`.
  std::vector<PurchaseInfo> takeUnfinished();
  // Called when an account is deleted. The next player gets what this account has paid for but not received.
  void leaveToNextPlayer();
  void resumeUnfinished();  // keeps all unfinished purchases for `deliverWaiting`

 private:
  void enableCaller();
  void wait(const PurchaseInfo& purchase);
  int productNo_ = 0;  // the product that is being bought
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
