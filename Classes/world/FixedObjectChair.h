// A chair; it belongs to the table two tiles before it.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectTable;
class GuestObject;

class FixedObjectChair : public FixedObjectNormal {
 public:
  FixedObjectTable* getLinkedTable() const;  // null when there is none
  void addGuest(GuestObject* guest);         // who has left its place in the area
  void removeGuest();                        // gets up, and goes on living
};
