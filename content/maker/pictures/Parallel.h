#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <latch>
#include <thread>
#include <vector>

// Calls work(i) for every i below count, on all cores, and returns when all calls are done.
template <typename Work>
void inParallel(size_t count, Work work) {
  const size_t cores = std::max(1u, std::thread::hardware_concurrency());
  const size_t hands = std::max<size_t>(1, std::min(cores, count));
  std::atomic<size_t> next = 0;
  // All threads end together, because the text library fails when one thread frees its fonts while another
  // opens its own.
  std::latch allDone(static_cast<std::ptrdiff_t>(hands));
  auto run = [&] {
    for (size_t i = next++; i < count; i = next++) work(i);
    allDone.arrive_and_wait();
  };
  std::vector<std::jthread> threads;
  for (size_t i = 1; i < hands; i++) threads.emplace_back(run);
  run();
}
