// A list of records that tells observers which records were added and which were removed.
#pragma once

#include <utility>

#include "data/ObserverList.h"
#include "engine/base/Ref.h"

// Keeps a removed record until all nodes that are deleted at the end of this frame are gone.
template <class Thing>
class Ended : public Ref {
 public:
  static void keep(Thing thing) { keepForFrame(new Ended(std::move(thing), true)); }
  ~Ended() override {
    if (again_) keepForFrame(new Ended(std::move(thing_), false));
  }

 private:
  Ended(Thing thing, bool again) : thing_(std::move(thing)), again_(again) {}
  Thing thing_;
  bool again_;
};

template <class Record, class Observer,
          void (Observer::*report)(const std::vector<Record*>& added, const std::vector<Record*>& removed)>
class ReportedList {
 public:
  using List = std::vector<Ptr<Record>>;
  const List& getList() const { return list_; }
  void notify() {
    again_ = true;
    if (reporting_) return;
    reporting_ = true;
    while (std::exchange(again_, false)) {
      const std::vector<Record*> added = std::exchange(added_, {}), removed = std::exchange(removed_, {});
      observers_.notify([&](Observer* observer) { (observer->*report)(added, removed); });
    }
    reporting_ = false;
  }
  void attach(Observer* observer) { observers_.attach(observer); }
  void detach(Observer* observer) { observers_.detach(observer); }

 protected:
  ~ReportedList() = default;
  void add(const List& records) {
    for (const Ptr<Record>& record : records) {
      added_.push_back(record);
      list_.push_back(record);
    }
    notify();
  }
  void add(const Ptr<Record>& record) { add(List{record}); }
  void remove(const Record* record) {
    const auto place = std::find(list_.begin(), list_.end(), record);
    if (place == list_.end()) return;
    removed_.push_back(*place);
    Ended<Ptr<Record>>::keep(*place);
    list_.erase(place);
    notify();
  }
  void replace(List records) {  // tells no observers
    list_.swap(records);
    Ended<List>::keep(std::move(records));
    added_.clear();
    removed_.clear();
  }
  void forgetObservers() { observers_.clear(); }

 private:
  List list_;
  std::vector<Record*> added_, removed_;
  ObserverList<Observer> observers_;
  bool reporting_ = false, again_ = false;
};
