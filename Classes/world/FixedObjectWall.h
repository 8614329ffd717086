// Wallpaper, and decorations that hang on a wall. Direction 0 is the right wall, direction 1 the left wall.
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
 protected:
  Point getSuperAnimAnchorPoint() const override;
  Point getSuperAnimPosition() const override;
};
