// The observers of an object. They must call `detach` before they are destroyed.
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
  void detach(Observer* observer) {
    std::replace(observers_.begin(), observers_.end(), observer, static_cast<Observer*>(nullptr));
    tidy();
  }
  void clear() {
    std::fill(observers_.begin(), observers_.end(), nullptr);
    tidy();
  }

  // Observers may attach and detach observers during these calls, and even destroy this list.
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
  bool* gone_ = nullptr;  // during `notify`, points to a flag that the destructor sets
};
