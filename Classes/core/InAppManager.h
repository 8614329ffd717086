// Purchases from a shop screen to the platform's store and back, local notifications, and analytics events.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "core/WeakInterface.h"
#include "ui/BaseLayer.h"

struct PurchaseInfo {
  int itemNo = 0;
  std::string phone, orderId, productId, data, signature;
};

// A screen that sells for money.
class InAppDelegate {
 public:
  virtual ~InAppDelegate() = default;
  virtual void onCompletePurchase(const std::string& itemNo, const std::string& productId,
                                  const std::string& phone, const std::string& orderId,
                                  const std::string& data, const std::string& signature) = 0;
  virtual void retryCompletePurchaseWithDelay(float seconds) = 0;
};

class InAppManager {
 public:
  static InAppManager& Instance();
  // Switches the caller off until the store answers.
  void requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price, bool gift);
  void completePurchaseFromMarket(const std::string& itemNo, const std::string& productId,
                                  const std::string& phone, const std::string& orderId,
                                  const std::string& data, const std::string& signature);
  void failPurchaseFromMarket();
  // A purchase that is reported after its shop has gone waits for the game scene, which asks while it runs.
  void deliverWaiting(InAppDelegate* game);

 private:
  void enableCaller();
  WeakInterface<BaseDelegate> caller_;
  WeakInterface<InAppDelegate> delegate_;
  std::vector<std::array<std::string, 6>> waiting_;
};

class InAppAdaptor {
 public:
  static void RequestPurchase(int productNo, int price, bool gift);
  static void RequestConsume(const std::string& orderId);
  static void RequestCompletePurchase(const PurchaseInfo& purchase);
  static std::vector<PurchaseInfo> GetUncompletePurchaseList();  // paid, but never finished
};

// Tells the player when something is ready while the game is closed. Times are the server's.
class LocalPushManager {
 public:
  static LocalPushManager& Instance();
  void setGrowComplete(int objectKey, int64_t time, const std::string& name);
  void setCookComplete(int objectKey, int64_t time, const std::string& name);
  void unset(int objectKey);

 private:
  void set(int objectKey, int kind, int64_t time, int textNo, const std::string& name);
};

class AdBrixController {
 public:
  static void agreeTryTime();
  static void agreeCompleteTime();
  static void levelTime(int level);
  static void buy(int productNo);
  static void giftBuy(int productNo);
  static void immediateCommitRetention(int place);  // 0 farm, 1 store
  static void retention(int kind, int number, int unused, int currency);
  static void bingoRetention();
  static void gachaRetention(int n);
  static void missionRetention();
  static void harvestRetention();
};
