// The observers of one object, in the order in which they were attached. The list does not keep them alive.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

template <class Observer>
class ObserverList {
 public:
  ObserverList() = default;
  ObserverList(const ObserverList&) = delete;
  ObserverList& operator=(const ObserverList&) = delete;
  ~ObserverList() {
    if (gone_) *gone_ = true;
  }

  void attach(Observer* observer) { observers_.push_back(observer); }
  void detach(Observer* observer) {  // removes every entry of it; also possible during a call
    std::replace(observers_.begin(), observers_.end(), observer, static_cast<Observer*>(nullptr));
    tidy();
  }
  void clear() {
    std::fill(observers_.begin(), observers_.end(), nullptr);
    tidy();
  }

  // Calls the observers that are attached now, and still are when their turn comes. An observer may even
  // destroy the observed object, and this list with it: then no further one is called.
  template <class Call>
  void notify(Call call) {
    bool gone = false;
    bool* outer = std::exchange(gone_, &gone);
    for (size_t i = 0, count = observers_.size(); i < count; ++i) {
      if (observers_[i]) call(observers_[i]);
      if (!gone) continue;
      if (outer) *outer = true;
      return;
    }
    gone_ = outer;
    tidy();
  }

 private:
  void tidy() {
    if (!gone_) std::erase(observers_, nullptr);
  }
  std::vector<Observer*> observers_;
  bool* gone_ = nullptr;  // of the innermost call under way
};
