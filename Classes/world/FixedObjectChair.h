// A chair. It belongs to the table that it faces.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectTable;
class GuestObject;

class FixedObjectChair : public FixedObjectNormal {
 public:
  FixedObjectTable* getLinkedTable() const { return findTable(getDirection()); }  // null when there is none
  int directionToTable() const;  // the direction in which a table stands beside the chair; -1 if none does
  void addGuest(GuestObject* guest);
  void removeGuest();
  bool isGuest() const { return getChildByTag(kGuest) != nullptr; }

 protected:
  bool isWalkable() const override;

 private:
  FixedObjectTable* findTable(int direction) const;
  enum Layer { kLegs = -18, kGuest = -13, kCover = -12 };  // z order; the chair's picture has -16
  CustomSuperAnimNode* createCover() const;
};
