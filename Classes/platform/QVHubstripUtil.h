// The publisher's game bar: a floating button with a menu, in which the player can sign in.
#pragma once

#include <functional>
#include <string>
#include <vector>

class QVHubstripUtil {
 public:
  using Text = const std::string&;
  struct Callbacks {
    std::function<void(Text accountId, Text nickname)> login;
    std::function<void(Text nickname)> nicknameChanged;
    std::function<void()> purchase;
    std::function<void(bool success, Text receiptId)> consumed;
    std::function<void(bool success, Text tradeNumber, Text productId, Text payload)> customPurchase;
    std::function<void(bool success, int points)> gamePoints;
    std::function<void()> menuShown, menuClosed;
  };
  static Callbacks& callbacks();

  static void initHubStripLib(Text appKey, Text locale, bool flag, const Callbacks& callbacks);
  static void initHubStripLibWithAuth(Text appKey, Text locale, bool flag, Text authorisation,
                                      const Callbacks& callbacks);
  static void lockButton(bool lock);
  static void hideButton(bool hide);
  static void setupButtonPosition(int x, int y);
  static std::string getAuthorizedString();
  static std::vector<std::string> getFriendData();
  static std::vector<std::string> getUserData();
  static void getGamePts(std::function<void(bool success, int points)> callback);
  static void consumeGamePts(Text receipt, int amount);
  static void customPurchase(const std::vector<std::string>& texts,
                             std::function<void(bool, Text, Text, Text)> callback);
  static void attachButtonToCurrentActivity();
  static void registerMenuEvent(std::function<void()> shown, std::function<void()> closed);
};
