// Full-screen pages of the game center that a screen of the game opens. Closing one brings the player back.
#pragma once

#include <string>

class Layer;

struct GCGameCenter {
  static ::Layer* Layer(const std::string& userId);  // profile, visitors' board, messages
};
struct GCCustomerCenter {
  static ::Layer* Layer();
};
struct GCSocialCenter {
  static ::Layer* Layer();
};
struct GCSendMessageLayer {
  static ::Layer* Layer(const std::string& userId);
};
struct GCTodayFriendRecommendLayer {
  static ::Layer* Layer();
};
struct GCAddFriendsListLayer {
  static ::Layer* Layer();
};
