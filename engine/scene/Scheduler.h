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
  // Replaces a timer of the same key: new interval, the wait starts anew.
  void add(TimerKey key, std::function<void(float)> step, float interval, bool once);
  void remove(const TimerKey& key);
  void clear();
  bool has(const TimerKey& key) const;
  bool empty() const { return timers_.empty(); }
  // Lets time pass. Timers added meanwhile start with the next call.
  void update(float elapsed);

 private:
  struct Timer {
    TimerKey key;
    std::function<void(float)> step;
    float interval = 0;
    float waited = 0;
    bool once = false;
    bool ended = false;
  };
  std::vector<std::shared_ptr<Timer>> timers_;
};
