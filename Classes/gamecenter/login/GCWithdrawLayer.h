// Leave the game for good, or sign out.
#pragma once

class Layer;

struct GCWithdrawLayer {
  static ::Layer* Layer();
};
struct GCLogoutLayer {
  static ::Layer* Layer(bool flag);
};
