// A dining table. Up to four chairs belong to it, one on each side.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectChair;

class FixedObjectTable : public FixedObjectNormal {
 public:
  FixedObjectChair* getLinkedChair(int side) const;  // `side` is 0 to 3; null without a chair there
  FixedObjectChair* getLinkedChairRand() const;      // a chair that guests can reach, or null
  void addFood(int foodNo);
  void removeFood();
  bool isFood() const { return food_ != nullptr; }

 private:
  Ptr<Sprite> food_;
};
