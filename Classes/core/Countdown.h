// Seconds that run down by the server's clock, also while the game sleeps. Setting the clock back adds none.
#pragma once

#include <cstdint>

class Countdown {
 public:
  // The settings keep under the key when it advanced last, "0" while it does not run.
  explicit Countdown(const char* key = nullptr) : key_(key) {}
  void start(int64_t seconds);
  int64_t remaining();
  void stop();

 private:
  void advanceTo(int64_t now);
  const char* key_;
  int64_t remaining_ = 0, last_ = 0;
};
