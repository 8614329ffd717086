#include "world/FixedObjectTable.h"

#include "core/MyUtil.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/AreaStore.h"
#include "world/FixedObjectChair.h"

namespace {
constexpr int kSides = 4;
constexpr float kTop = 43;
}  // namespace

// Returns null for a chair that does not face the table.
FixedObjectChair* FixedObjectTable::getLinkedChair(int side) const {
  const auto* store = dynamic_cast<const AreaStore*>(getArea());
  if (!store || side < 0 || side >= kSides) return nullptr;
  const auto width = static_cast<float>(getData().getWidth());
  const auto height = static_cast<float>(getData().getHeight());
  const Point beside[kSides] = {{0, height}, {width, 0}, {0, -height}, {-width, 0}};
  return store->findChair(getTileCoordinate() + beside[side], (side + 2) % kSides);
}

FixedObjectChair* FixedObjectTable::getLinkedChairRand() const {
  std::vector<FixedObjectChair*> chairs;
  for (int side = 0; side < kSides; ++side) {
    FixedObjectChair* chair = getLinkedChair(side);
    if (chair && static_cast<AreaStore*>(getArea())->isReachable(chair->getTileCoordinate()))
      chairs.push_back(chair);
  }
  return chairs.empty() ? nullptr : chairs[MyUtil::get_rand() % chairs.size()];
}

void FixedObjectTable::addFood(int foodNo) {
  removeFood();
  food_ = IconFactory::createFoodIcon(foodNo, 0.4f);
  MyView::addChildNode(this, food_, getSuperAnimPosition() + Point{0, kTop});
}

void FixedObjectTable::removeFood() { removeChild(std::exchange(food_, nullptr)); }
