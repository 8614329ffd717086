// Counts seconds down, even while the game sleeps.
#pragma once

#include <cstdint>

class Countdown {
 public:
  // The setting `key` is only written, never read.
  explicit Countdown(const char* key = nullptr) : key_(key) {}
  void start(int64_t seconds);
  int64_t remaining();
  void stop();

 private:
  void advanceTo(int64_t now);
  const char* key_;
  int64_t remaining_ = 0, last_ = 0;
};
