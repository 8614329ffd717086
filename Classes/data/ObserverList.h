// Observers of one thing, in the order in which they signed on. Nobody is kept alive.
#pragma once

#include <algorithm>
#include <vector>

template <class Observer>
class ObserverList {
 public:
  void attach(Observer* observer) { observers_.push_back(observer); }
  void detach(Observer* observer) {  // every entry of it, also from inside a call
    std::replace(observers_.begin(), observers_.end(), observer, static_cast<Observer*>(nullptr));
    if (calls_ == 0) tidy();
  }
  void clear() {
    std::fill(observers_.begin(), observers_.end(), nullptr);
    if (calls_ == 0) tidy();
  }

  // Calls every observer. One that signs on meanwhile is called too, one that has signed off is not.
  template <class Call>
  void notify(Call call) {
    ++calls_;
    for (size_t i = 0; i < observers_.size(); ++i) {
      if (observers_[i]) call(observers_[i]);
    }
    if (--calls_ == 0) tidy();
  }

 private:
  void tidy() { std::erase(observers_, nullptr); }
  std::vector<Observer*> observers_;
  int calls_ = 0;
};
