// How many the player has of each item, and how many of each object are in the player's storage.
#pragma once

#include <map>

#include "data/ObserverList.h"
#include "engine/base/Value.h"

template <class Observer, void (Observer::*changed)(int no, int count)>
class Inven {
 public:
  void set(int no, int count) {
    if (count > 0) {
      counts_[no] = count;
    } else {
      counts_.erase(no);
    }
    notify(no, count);
  }
  void add(int no, int change) { set(no, Value::toInteger(int64_t{getNum(no)} + change)); }
  int getNum(int no) const {
    auto entry = counts_.find(no);
    return entry == counts_.end() ? 0 : entry->second;
  }
  bool is(int no) const { return getNum(no) > 0; }
  const std::map<int, int>& getAll() const { return counts_; }
  void clear() { counts_.clear(); }  // without telling the observers

  void notify(int no, int count) {
    observers_.notify([=](Observer* observer) { (observer->*changed)(no, count); });
  }
  void attach(Observer* observer) { observers_.attach(observer); }
  void detach(Observer* observer) { observers_.detach(observer); }

 private:
  std::map<int, int> counts_;
  ObserverList<Observer> observers_;
};

class IItemInvenObserver {
 public:
  virtual ~IItemInvenObserver() = default;
  virtual void onItemInvenUpdate(int no, int count) = 0;
};

class ItemInven : public Inven<IItemInvenObserver, &IItemInvenObserver::onItemInvenUpdate> {
 public:
  static ItemInven& Instance();
  // How many complete sets of a collection's items the player has.
  int getMinNumByCollection(int collectionNo) const;
};

class IObjectInvenObserver {
 public:
  virtual ~IObjectInvenObserver() = default;
  virtual void onObjectInvenUpdate(int no, int count) = 0;
};

class ObjectInven : public Inven<IObjectInvenObserver, &IObjectInvenObserver::onObjectInvenUpdate> {
 public:
  static ObjectInven& Instance();
};
