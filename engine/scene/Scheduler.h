// The timers of one node, as Node::schedule adds them.
#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// Identifies a timer: by its method, or by a name.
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
  // Replaces a timer with the same key.
  void add(TimerKey key, std::function<void(float)> step, float interval, bool once);
  void remove(const TimerKey& key);
  void clear();
  bool has(const TimerKey& key) const;
  bool empty() const { return timers_.empty(); }
  void update(float elapsed);  // lets `elapsed` seconds pass and calls the timers that are due
  void setAsleep(bool asleep) { asleep_ = asleep; }

  static unsigned currentFrame();  // the frame's number between beginFrame and endFrame, else 0
  static void beginFrame();
  static void endFrame();

 private:
  struct Timer {
    TimerKey key;
    std::function<void(float)> step;
    float interval = 0;
    float waited = 0;   // seconds since the present interval began
    float elapsed = 0;  // seconds since the last call
    unsigned frame = 0;
    bool once = false;
    bool ended = false;
  };
  void run(Timer& timer);
  std::vector<std::shared_ptr<Timer>> timers_;
  bool asleep_ = false;
};
