// The engine and the game read the time only here, so that tests and scripts can steer the time.
#pragma once

#include <cstdint>

class Clock {
 public:
  static int64_t epochMillis();  // wall clock, milliseconds since 1970
  static int64_t epochSeconds() { return epochMillis() / 1000; }
  static double seconds();  // since an arbitrary moment, to measure durations

  // Sets the wall clock to the given moment. Until `release`, time moves only by `advance`.
  static void steer(int64_t startEpochMillis);
  static void advance(double seconds);
  static bool isSteered();
  static void release();  // back to the machine's own time
};
