// The coverings of the restaurant's two walls, and what hangs on them. Direction 0 is the right wall, 1 the
// left one, where the pictures are mirrored.
#pragma once

#include "world/FixedObjectNormal.h"

class FixedObjectWallTile : public FixedObjectNormal {
 public:
  void setDirection(int direction) override;
  Point getMoveHandlePosition() const override;

 protected:
  Point getSuperAnimAnchorPoint() const override;
};

class FixedObjectWallDeco : public FixedObjectWallTile {
 public:
  Point getMoveHandlePosition() const override;

 protected:
  Point getSuperAnimAnchorPoint() const override;
  Point getSuperAnimPosition() const override;
};
