// Purchases from a shop screen to the platform's store and back.
#pragma once

#include <string>
#include <vector>

#include "core/BaseDelegate.h"
#include "data/Purchase.h"

class InAppManager {
 public:
  static InAppManager& Instance();
  // Disables the caller until the store answers, or for half a minute. A gift is for the buddy visited now,
  // even when it is paid later.
  void requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price, bool gift);
  void completePurchaseFromMarket(const PurchaseInfo& purchase);
  void failPurchaseFromMarket();
  // Hands the game scene the purchases that the store has reported after their shop had closed.
  void deliverWaiting(InAppDelegate* game);
  // The player's purchases that were paid but never finished. Gifts, and purchases of other players, wait for
  // the game scene.
  std::vector<PurchaseInfo> takeUnfinished();
  // For a deleted account: the next player gets what was paid and not delivered.
  void leaveToNextPlayer();
  void resumeUnfinished();  // after a reconnect: all unfinished purchases wait for the game scene

 private:
  void enableCaller();
  void wait(const PurchaseInfo& purchase);
  int productNo_ = 0;  // of the purchase under way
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
