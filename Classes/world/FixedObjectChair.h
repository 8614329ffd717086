// A chair. It belongs to the table that it faces.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectTable;
class GuestObject;

class FixedObjectChair : public FixedObjectNormal {
 public:
  FixedObjectTable* getLinkedTable() const;  // null when there is none
  void addGuest(GuestObject* guest);
  void removeGuest();
  bool isGuest() const { return getChildByTag(kGuest) != nullptr; }

 protected:
  bool isWalkable() const override;

 private:
  enum Layer { kLegs = -18, kGuest = -13, kCover = -12 };  // z order; the chair's picture has -16
  CustomSuperAnimNode* createCover() const;
};
