// A dining table. Up to four chairs belong to it, one on each side.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectChair;

class FixedObjectTable : public FixedObjectNormal {
 public:
  FixedObjectChair* getLinkedChairRand() const;  // null when it has none
  void addFood(int foodNo);                      // what is being eaten
  void removeFood();
  bool isFood() const;
};
