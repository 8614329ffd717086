// The one place where the program reads the time. Tests and scripts steer it, so that a day of play takes
// seconds and the same run gives the same result.
#pragma once

#include <cstdint>

class Clock {
 public:
  static int64_t epochMillis();  // wall clock, milliseconds since 1970
  static int64_t epochSeconds() { return epochMillis() / 1000; }
  static double seconds();  // monotonic, from an unspecified start

  // From now on time moves only by `advance`, starting at the given wall-clock moment. Safe from any thread.
  static void steer(int64_t startEpochMillis);
  static void advance(double seconds);
  static bool isSteered();
  static void release();  // back to the machine's own time
};
