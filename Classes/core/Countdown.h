// Counts seconds down, even while the game is in the background.
#pragma once

#include <cstdint>

class Countdown {
 public:
  explicit Countdown(const char* timeKey = nullptr) : timeKey_(timeKey) {}
  void start(int64_t seconds);
  int64_t remaining();
  void stop();

 private:
  void advanceTo(int64_t now);
  const char* timeKey_;
  int64_t remaining_ = 0, last_ = 0;
};
