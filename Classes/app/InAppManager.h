// Purchases from a shop screen to the platform's store and back.
#pragma once

#include <string>
#include <vector>

#include "core/BaseDelegate.h"
#include "data/Purchase.h"

class InAppManager {
 public:
  static InAppManager& Instance();
  // Switches the caller off until the store answers, but not for ever. A gift is for the buddy visited now,
  // whenever it is paid.
  void requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price, bool gift);
  void completePurchaseFromMarket(const PurchaseInfo& purchase);
  void failPurchaseFromMarket();
  // A purchase that is reported after its shop has gone waits for the game scene, which asks while it runs.
  void deliverWaiting(InAppDelegate* game);
  // What was paid, but never finished. Gifts, and what another player has paid, wait for the game scene.
  std::vector<PurchaseInfo> takeUnfinished();
  // The player has left the game for good: what he has paid and not got is the next player's.
  void leaveToNextPlayer();
  void resumeUnfinished();  // the game has been entered anew: all of it waits for the scene

 private:
  void enableCaller();
  void wait(const PurchaseInfo& purchase);
  int asked_ = 0;  // the product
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
