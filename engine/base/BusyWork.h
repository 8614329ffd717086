// Marks work on another thread that the game waits for. While a BusyWork exists, a steered clock (see
// Clock.h) does not advance.
#pragma once

#include <atomic>

class BusyWork {
 public:
  BusyWork() { ++count_; }
  ~BusyWork() { --count_; }
  BusyWork(const BusyWork&) = delete;
  BusyWork& operator=(const BusyWork&) = delete;
  static bool isAny() { return count_ > 0; }

 private:
  static inline std::atomic<int> count_ = 0;
};
