// Counts seconds down, even while the game is in the background.
#pragma once

#include <cstdint>

class Countdown {
 public:
  // `key` names a setting that stores when the countdown was last updated. The game never reads it.
  explicit Countdown(const char* key = nullptr) : key_(key) {}
  void start(int64_t seconds);
  int64_t remaining();
  void stop();

 private:
  void advanceTo(int64_t now);
  const char* key_;
  int64_t remaining_ = 0, last_ = 0;
};
