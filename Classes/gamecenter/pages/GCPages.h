// Full-screen pages of the game center that a screen of the game opens, and that are still to be built.
// Closing one brings the player back.
#pragma once

#include <string>

class Layer;

struct GCSocialCenter {
  static ::Layer* Layer();
};
struct GCTodayFriendRecommendLayer {
  static ::Layer* Layer();
};
struct GCAddFriendsListLayer {
  static ::Layer* Layer();
};
