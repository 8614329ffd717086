// Counts seconds down, even while the game sleeps. Setting the device's clock back adds no time.
#pragma once

#include <cstdint>

class Countdown {
 public:
  // A `key` names the setting that stores when `remaining_` was last updated, or "0" after `stop`.
  explicit Countdown(const char* key = nullptr) : key_(key) {}
  void start(int64_t seconds);
  int64_t remaining();
  void stop();

 private:
  void advanceTo(int64_t now);
  const char* key_;
  int64_t remaining_ = 0, last_ = 0;
};
