// Marks work on another thread: while a BusyWork object exists, tests and scripts with a steered clock wait.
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
