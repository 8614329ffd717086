// The player's buddies and the promotion accounts, as the game server lists them.
#pragma once

#include <string>

#include "core/Contract.h"
#include "data/ReportedList.h"

class BuddyInfo;

class IBuddyObserver {
 public:
  virtual ~IBuddyObserver() = default;
  virtual void onBuddyInfoUpdate(BuddyInfo* buddy) = 0;
};

class UserInfo {
 public:
  virtual ~UserInfo() = default;
  bool init(const std::string& id, const std::string& nickname, int type, int relation, bool careEnable,
            bool crewEnable);
  const std::string& getId() const { return id_; }
  const std::string& getNickName() const { return nickname_; }
  int getType() const { return type_; }          // UserType
  int getRelation() const { return relation_; }  // Relation
  bool getIsWithdraw() const { return withdrawn_; }
  bool getCareEnable() const { return careEnable_; }
  virtual void setCareEnable(bool enable) { careEnable_ = enable; }
  bool getCrewEnable() const { return crewEnable_; }
  virtual void setCrewEnable(bool enable) { crewEnable_ = enable; }

 protected:
  std::string id_, nickname_;
  int type_ = 0, relation_ = 0;
  bool withdrawn_ = false, careEnable_ = false, crewEnable_ = false;
};

class BuddyInfo : public UserInfo, public Ref {
 public:
  static BuddyInfo* create(const std::string& id, const std::string& nickname, int type, int relation,
                           bool careEnable, bool crewEnable, bool isNew);
  using UserInfo::init;
  bool init(const std::string& id, const std::string& nickname, int type, int relation, bool careEnable,
            bool crewEnable, bool isNew);
  void setCareEnable(bool enable) override;
  void setCrewEnable(bool enable) override;
  bool getNew() const { return new_; }
  void setNew(bool isNew);
  void setState(bool careEnable, bool crewEnable, bool isNew);
  void attach(IBuddyObserver* observer) { observers_.attach(observer); }
  void detach(IBuddyObserver* observer) { observers_.detach(observer); }

 private:
  void notify();
  bool new_ = false;
  ObserverList<IBuddyObserver> observers_;
};

using BuddyList = std::vector<BuddyInfo*>;

class IBuddyListObserver {
 public:
  virtual ~IBuddyListObserver() = default;
  // Removed buddies live until the end of the frame.
  virtual void onBuddyListUpdate(const BuddyList& added, const BuddyList& removed) = 0;
};

class BuddyManager
    : public ReportedList<BuddyInfo, IBuddyListObserver, &IBuddyListObserver::onBuddyListUpdate> {
 public:
  static BuddyManager& Instance();

  using ReportedList::add;
  using ReportedList::remove;
  void removeById(const std::string& id) { remove(get(id)); }
  void set(const List& buddies);
  BuddyInfo* get(const std::string& id) const;  // null for a player who is not listed
  bool isBuddy(const std::string& id) const { return get(id) != nullptr; }
  bool isWithdrawBuddy(const std::string& id) const;  // also true for an id that is not in this list
  int getBuddyCount(int type) const;
  int getNormalBuddyCount() const { return getBuddyCount(UserType::Player); }

  void clear();  // removes the observers too
  void clearList() { replace({}); }
};
