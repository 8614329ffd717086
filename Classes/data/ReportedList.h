// A list that owns its records and tells observers which came and which went.
//
// Reports never overlap: what an observer changes is reported when all have heard of the change at hand. So
// nobody hears of an end before the beginning, and a record lives until the reports that name it are over.
#pragma once

#include <iterator>
#include <memory>

#include "data/ObserverList.h"

template <class Record, class Observer,
          void (Observer::*report)(const std::vector<Record*>& added, const std::vector<Record*>& removed)>
class ReportedList {
 public:
  using List = std::vector<std::unique_ptr<Record>>;
  const List& getList() const { return list_; }
  void notify() {
    again_ = true;
    if (reporting_) return;
    reporting_ = true;
    while (std::exchange(again_, false)) {
      const std::vector<Record*> added = std::exchange(added_, {}), removed = std::exchange(removed_, {});
      const List ending = std::exchange(ending_, {});
      observers_.notify([&](Observer* observer) { (observer->*report)(added, removed); });
    }
    reporting_ = false;
    ending_.clear();
  }
  void attach(Observer* observer) { observers_.attach(observer); }
  void detach(Observer* observer) { observers_.detach(observer); }

 protected:
  ~ReportedList() = default;
  void add(List records) {  // one report for all
    for (auto& record : records) {
      added_.push_back(record.get());
      list_.push_back(std::move(record));
    }
    notify();
  }
  void add(std::unique_ptr<Record> record) {
    List one;
    one.push_back(std::move(record));
    add(std::move(one));
  }
  void remove(const Record* record) {  // one that is not listed changes nothing
    auto place = std::find_if(list_.begin(), list_.end(), [=](auto& entry) { return entry.get() == record; });
    if (place == list_.end()) return;
    removed_.push_back(place->get());
    ending_.push_back(std::move(*place));
    list_.erase(place);
    notify();
  }
  void replace(List records) {  // without a report
    std::move(list_.begin(), list_.end(), std::back_inserter(ending_));
    list_ = std::move(records);
    added_.clear();
    removed_.clear();
    if (!reporting_) ending_.clear();
  }
  void forgetObservers() { observers_.clear(); }

 private:
  List list_, ending_;
  std::vector<Record*> added_, removed_;
  ObserverList<Observer> observers_;
  bool reporting_ = false, again_ = false;
};
