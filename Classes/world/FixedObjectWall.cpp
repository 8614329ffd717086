#include "world/FixedObjectWall.h"

#include "world/Area.h"

namespace {
constexpr float kWallHeight = 204;
}  // namespace

void FixedObjectWallTile::setDirection(int direction) {
  FixedObjectNormal::setDirection(direction);
  if (getAnimation()) getAnimation()->setAnchorPoint(getSuperAnimAnchorPoint());
  followMe();
}

Point FixedObjectWallTile::getSuperAnimAnchorPoint() const { return {getDirection() == 1 ? 1.f : 0.f, 0}; }

Point FixedObjectWallTile::getMoveHandlePosition() const {
  const Size tile = getArea() ? getArea()->getTileSize() : Size{};
  const float x = static_cast<float>(getData().getWidth()) * tile.width / 4;
  const float y = FixedObjectNormal::getMoveHandlePosition().y -
                  static_cast<float>(getData().getHeight()) * tile.height / 4;
  return {getDirection() == 1 ? -x : x, y};
}

Point FixedObjectWallDeco::getSuperAnimAnchorPoint() const { return {getDirection() == 1 ? 1.f : 0.f, 1}; }

Point FixedObjectWallDeco::getSuperAnimPosition() const { return {0, 2 * getHotspot().y + kWallHeight}; }
