#pragma once

#include <atomic>
#include <cstddef>
#include <thread>
#include <vector>

// Calls work(i) for every i below count, on all cores; returns when all are done.
template <typename Work>
void inParallel(size_t count, Work work) {
  std::atomic<size_t> next = 0;
  auto run = [&] {
    for (size_t i = next++; i < count; i = next++) work(i);
  };
  std::vector<std::jthread> threads;
  size_t cores = std::max(1u, std::thread::hardware_concurrency());
  for (size_t i = 1; i < std::min(cores, count); i++) threads.emplace_back(run);
  run();
}
