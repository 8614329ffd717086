// Functions of the game that the game-center pages and the platform layer call.
#pragma once

#include <string>

class Sprite;

class GameAdaptor {
 public:
  static void StartGame();
  static void ReturnGame(bool checkNotifications);
  static void ReLogin();
  static void VisitBuddy(const std::string& userId);
  static void ReturnHome();
  static void UpdatePhoto(const std::string& userId);
  static void refreshOptionMenu();
  static void CatchUp();  // while the game runs, quietly asks the server for current data
  // While the game runs, shows a message and returns false if the server's `result` means an ended login,
  // maintenance or a necessary update.
  static bool CheckResult(int result);
  static void ClearForDataUpdate();  // empties the caches after a download of data packages

  static void CompleteInAppPurchaseFromMarket(const std::string& itemNo, const std::string& productId,
                                              const std::string& phone, const std::string& orderId,
                                              const std::string& data, const std::string& signature);
  static void FailInAppPurchaseFromMarket();
  [[noreturn]] static void Exit();

  static int GetMarketId();
  static int GetSocialType();
  static int GetPushType();
  static Sprite* CreateTitleImage();
};
