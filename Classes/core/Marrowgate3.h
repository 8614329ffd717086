// Which restaurant the game shows: the player's own or a buddy's.
#pragma once

#include <string>

class Marrowgate3 {
 public:
  static constexpr int kOwn = 0, kBuddy = 1;
  static Marrowgate3& getInstance();
  static void destroyInstance();

  int getGameType() const { return gameType_; }
  static bool isVisiting() { return getInstance().gameType_ == kBuddy; }
  void setGameType(int type) { gameType_ = type; }
  std::string buddyId;  // empty in the player's own restaurant

 private:
  Marrowgate3();
  int gameType_ = kOwn;
};
