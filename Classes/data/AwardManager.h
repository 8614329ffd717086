// The player's awards, the objects that missions have unlocked, and the opening hours of the sale market.
#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <vector>

#include "data/ObserverList.h"

class Award;

class IAwardObserver {
 public:
  virtual ~IAwardObserver() = default;
  virtual void onUpdate(Award* award) = 0;
};

class Award {
 public:
  static std::unique_ptr<Award> create(int no, int level = 0, int state = 0, int count = 0);
  int getNo() const { return no_; }
  int getLevel() const { return level_; }
  int getState() const { return state_; }
  int getCount() const { return count_; }
  void set(int level, int state, int count);
  void notify();
  void attach(IAwardObserver* observer) { observers_.attach(observer); }
  void detach(IAwardObserver* observer) { observers_.detach(observer); }

 private:
  int no_ = 0, level_ = 0, state_ = 0, count_ = 0;
  ObserverList<IAwardObserver> observers_;
};

class AwardManager {
 public:
  static AwardManager& Instance();
  void add(std::unique_ptr<Award> award) { awards_.push_back(std::move(award)); }
  Award* get(int no) const;  // null if the list has no award with this number
  const std::vector<std::unique_ptr<Award>>& getList() const { return awards_; }
  void clear() { awards_.clear(); }

 private:
  std::vector<std::unique_ptr<Award>> awards_;
};

// The objects that missions have unlocked in the shop.
class ScriptMenuManager {
 public:
  static ScriptMenuManager& Instance();
  void add(int objectNo) { unlocked_.insert(objectNo); }
  bool has(int objectNo) const { return unlocked_.count(objectNo) > 0; }
  void clear() { unlocked_.clear(); }

 private:
  std::set<int> unlocked_;
};

class SaleMarketManager {
 public:
  static SaleMarketManager& Instance();
  void set(bool open, int64_t start, int64_t end);  // in seconds, by the server's clock
  bool isOpen() const;
  int64_t getStart() const { return start_; }
  int64_t getRemainTimeSec() const;

 private:
  bool open_ = false;
  int64_t start_ = 0, end_ = 0;
};
