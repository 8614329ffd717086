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
  // Gives `game` the paid purchases that are waiting to be reported to the server.
  void deliverWaiting(InAppDelegate* game);
  // Returns the unfinished purchases: paid for, but perhaps not credited by the server. Gifts, and purchases
  // of other accounts, are left out: they wait for `deliverWaiting`.
  std::vector<PurchaseInfo> takeUnfinished();
  // To be called when an account is closed. What its player has paid for but not received goes to the next
  // player on this device.
  void leaveToNextPlayer();
  void resumeUnfinished();  // makes all unfinished purchases wait for `deliverWaiting`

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
  static std::vector<PurchaseInfo> GetUncompletePurchaseList();
};
