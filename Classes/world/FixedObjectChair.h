// A chair; it belongs to the table two tiles before it.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectTable;
class GuestObject;

class FixedObjectChair : public FixedObjectNormal {
 public:
  FixedObjectTable* getLinkedTable() const;  // null when there is none
  void addGuest(GuestObject* guest);         // without a parent
  void removeGuest();                        // the caller keeps it
  bool isGuest() const { return getChildByTag(kGuest) != nullptr; }

 protected:
  bool isWalkable() const override;  // guests walk only onto chairs that belong to a table

 private:
  enum Layer { kLegs = -18, kGuest = -13, kCover = -12 };  // the chair's own picture lies at -16
  CustomSuperAnimNode* createCover() const;
};
