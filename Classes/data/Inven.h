// The player's inventories: items, and placed objects that were put away. Counts by number.
#pragma once

#include <map>

#include "data/ObserverList.h"

class Inven {
 public:
  virtual ~Inven() = default;
  virtual void set(int no, int count);  // a count below 1 takes the entry out
  void add(int no, int change) { set(no, getNum(no) + change); }
  int getNum(int no) const;
  bool is(int no) const { return getNum(no) > 0; }
  const std::map<int, int>& getAll() const { return counts_; }
  void clear() { counts_.clear(); }  // tells nobody

 private:
  std::map<int, int> counts_;
};

class IItemInvenObserver {
 public:
  virtual ~IItemInvenObserver() = default;
  virtual void onItemInvenUpdate(int no, int count) = 0;
};

class ItemInven : public Inven {
 public:
  static ItemInven& Instance();
  void set(int no, int count) override;
  void notify(int no, int count);
  void attach(IItemInvenObserver* observer) { observers_.attach(observer); }
  void detach(IItemInvenObserver* observer) { observers_.detach(observer); }
  // How often a collection's items can be paid with; 0 for one with fewer than four items.
  int getMinNumByCollection(int collectionNo) const;

 private:
  ObserverList<IItemInvenObserver> observers_;
};

class IObjectInvenObserver {
 public:
  virtual ~IObjectInvenObserver() = default;
  virtual void onObjectInvenUpdate(int no, int count) = 0;
};

class ObjectInven : public Inven {
 public:
  static ObjectInven& Instance();
  void set(int no, int count) override;
  void notify(int no, int count);
  void attach(IObjectInvenObserver* observer) { observers_.attach(observer); }
  void detach(IObjectInvenObserver* observer) { observers_.detach(observer); }

 private:
  ObserverList<IObjectInvenObserver> observers_;
};
