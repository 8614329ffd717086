// Marks work on another thread that the game waits for. Runs with a steered clock (see Clock.h) wait
// until no BusyWork exists.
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
