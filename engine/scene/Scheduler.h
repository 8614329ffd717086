// Timers of one node or service. A timer may remove itself, its neighbours or its owner while it runs.
#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// Names a timer: a method, or a text.
struct TimerKey {
  char method[16] = {};
  std::string name;
  bool operator==(const TimerKey& other) const = default;
};

class TimerList {
 public:
  TimerList() = default;
  TimerList(const TimerList&) = delete;
  TimerList& operator=(const TimerList&) = delete;
  ~TimerList() { clear(); }
  // Replaces a timer of the same key: new interval, the wait starts anew.
  void add(TimerKey key, std::function<void(float)> step, float interval, bool once);
  void remove(const TimerKey& key);
  void clear();
  bool has(const TimerKey& key) const;
  bool empty() const { return timers_.empty(); }
  // Lets time pass. Timers added meanwhile start with the next call.
  void update(float elapsed);
  // Asleep no timer is called, also not one whose turn came in the update under way.
  void setAsleep(bool asleep) { asleep_ = asleep; }

  // The frame under way, 0 between frames. What starts within a frame counts its time from the next one on.
  static unsigned currentFrame();
  static void beginFrame();
  static void endFrame();

 private:
  struct Timer {
    TimerKey key;
    std::function<void(float)> step;
    float interval = 0;
    float waited = 0;   // of the interval under way
    float elapsed = 0;  // since the last call
    unsigned frame = 0;
    bool once = false;
    bool ended = false;
  };
  void run(Timer& timer);
  std::vector<std::shared_ptr<Timer>> timers_;
  bool asleep_ = false;
};
