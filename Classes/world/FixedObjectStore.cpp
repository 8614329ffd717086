#include "world/FixedObjectStore.h"

#include "core/Marrowgate3.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "world/Area.h"

bool FixedObjectStore::init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) {
  const User* owner =
      Marrowgate3::isVisiting() ? static_cast<User*>(&BuddyUser::Instance()) : &LoginUser::Instance();
  const int level = owner->getAreaExpandLevel(Area::kStore);
  const AreaExpandData* restaurant = DataManager::Instance().getAreaExpandDataByLevel(Area::kStore, level);
  shape_ = restaurant ? restaurant->getBuildingShape() : 0;
  return FixedObject::init(delegate, area, no, fromStorage);
}

std::string FixedObjectStore::getSuperAnimFileName() const {
  return FixedObject::getSuperAnimFileName() + "_" + std::to_string(shape_);
}

void FixedObjectStore::setLevel(int shape) {
  if (shape == shape_) return;
  shape_ = shape;
  replaceSuperAnim(getSuperAnimFileName());
}
