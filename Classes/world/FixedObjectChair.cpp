#include "world/FixedObjectChair.h"

#include "world/AreaStore.h"
#include "world/FixedObjectTable.h"
#include "world/Guest.h"

namespace {
constexpr float kSeat = 25;
constexpr int kUpLeft = 3;
}  // namespace

FixedObjectTable* FixedObjectChair::findTable(int direction) const {
  static constexpr Point kAhead[] = {{0, 2}, {2, 0}, {0, -2}, {-2, 0}};
  const auto* store = dynamic_cast<const AreaStore*>(getArea());
  return store ? store->findTable(getTileCoordinate() + kAhead[direction % 4]) : nullptr;
}

int FixedObjectChair::directionToTable() const {
  for (int turns = 0; turns < 4; ++turns) {
    const int direction = (getDirection() + turns) % 4;
    if (findTable(direction)) return direction;
  }
  return -1;
}

bool FixedObjectChair::isWalkable() const { return getLinkedTable() && FixedObjectNormal::isWalkable(); }

// If the guest's back is to the viewer, the legs are drawn behind the chair and the backrest in front of the
// guest.
void FixedObjectChair::addGuest(GuestObject* guest) {
  const Point seat = getSuperAnimPosition() + Point{0, kSeat};
  guest->setPosition(seat);
  guest->setDirection(getDirection());
  addChild(guest, kGuest, kGuest);
  if (getDirection() < 2) return;
  if (CustomSuperAnimNode* legs = guest->createLeg()) {
    legs->setPosition(seat);
    addChild(legs, kLegs, kLegs);
  }
  addChild(createCover(), kCover, kCover);
}

CustomSuperAnimNode* FixedObjectChair::createCover() const {
  CustomSuperAnimNode* cover = createAnimation(getSuperAnimFileName());
  if (!cover) return nullptr;
  cover->setPosition(getSuperAnimPosition());
  cover->PlaySection("ready_cover_rb");
  cover->setFlippedX(getDirection() == kUpLeft);
  return cover;
}

void FixedObjectChair::removeGuest() {
  removeChildByTag(kGuest, false);
  removeChildByTag(kLegs);
  removeChildByTag(kCover);
}
