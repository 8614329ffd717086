#include "engine/base/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>

namespace {
std::atomic<bool> steered{false};
std::atomic<int64_t> startMillis{0};
std::atomic<int64_t> advancedMicros{0};
std::atomic<int64_t> steadyStartMicros{0};

int64_t steadyMicros() {
  using namespace std::chrono;
  return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}
}  // namespace

int64_t Clock::epochMillis() {
  using namespace std::chrono;
  if (steered) return startMillis + advancedMicros / 1000;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

double Clock::seconds() {
  const int64_t micros = steered ? steadyStartMicros + advancedMicros : steadyMicros();
  return static_cast<double>(micros) / 1e6;
}

void Clock::steer(int64_t startEpochMillis) {
  // Only the wall clock jumps to the given moment; Clock::seconds never goes back, not even between tests.
  steadyStartMicros += advancedMicros;
  if (!steered) steadyStartMicros = std::max<int64_t>(steadyStartMicros, steadyMicros());
  startMillis = startEpochMillis;
  advancedMicros = 0;
  steered = true;
}

void Clock::advance(double seconds) {
  if (seconds > 0) advancedMicros += static_cast<int64_t>(seconds * 1e6 + 0.5);
}

bool Clock::isSteered() { return steered; }

void Clock::release() { steered = false; }
