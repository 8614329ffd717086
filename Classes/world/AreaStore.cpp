#include "world/AreaStore.h"

#include <algorithm>
#include <queue>

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "core/ObjectKinds.h"
#include "data/DataManager.h"
#include "engine/graphics/Sprite.h"
#include "world/Crew.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectCounter.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectTable.h"
#include "world/Guest.h"
#include "world/Street.h"

namespace {

constexpr float kAbove = 424, kBelow = 250;
constexpr const char *kTop = "images/store_bg_top.png", *kBottom = "images/store_bg_bottom.png";
constexpr float kInColumn = 4, kOutColumn = 5;
constexpr Point kDoorShift{-7, -7};
constexpr Point kParkingPlace{-76, -12};  // on the street, left of the entrance
constexpr int kMostBonus = 99999;

std::string fluid(const char* name) { return DownFileUtils::Instance().getFluidFullPath(name); }

template <class T>
std::vector<Ptr<T>> present(const std::vector<WeakPtr<T>>& list) {
  std::vector<Ptr<T>> found;
  for (const WeakPtr<T>& one : list) {
    if (one) found.emplace_back(one.get());
  }
  return found;
}

template <class T>
void letGo(std::vector<WeakPtr<T>>& list, const T* one) {
  std::erase_if(list, [one](const WeakPtr<T>& other) { return !other || other.get() == one; });
}

template <class T>
void keep(std::vector<WeakPtr<T>>& list, T* one) {
  letGo(list, one);
  list.emplace_back(one);
}

template <class T>
T* pick(const std::vector<T*>& list) {
  return list.empty() ? nullptr : list[MyUtil::get_rand() % static_cast<int>(list.size())];
}

AStar::Tile whole(const Point& tile) { return {static_cast<int>(tile.x), static_cast<int>(tile.y)}; }

}  // namespace

void AreaStore::preparePictures() {
  for (const char* name : {kTop, kBottom}) TextureCache::instance().prepare(fluid(name));
}

AreaStore* AreaStore::create(AreaDelegate* delegate) { return make<AreaStore>(delegate); }

AreaStore::~AreaStore() {
  if (user_) user_->detachPopular(this);
}

bool AreaStore::init(AreaDelegate* delegate) {
  Sprite* top = Sprite::create(fluid(kTop));
  Sprite* bottom = Sprite::create(fluid(kBottom));
  if (!Area::init(delegate, kStore, fluid("tilemaps/store_field.tmx"), fluid("tilemaps/store_wall.tmx"), top,
                  bottom))
    return false;
  user_->attachPopular(this);
  guestInterval_ = static_cast<float>(user_->getCustomerTime());
  return true;
}

// --- The building

void AreaStore::layOut() {
  removeGuestAll();
  layOutPictures(kAbove, kBelow);
  layOutDoor();
  const auto height = static_cast<float>(getMapHeight());
  if (!parkingSpot_) {
    parkingSpot_ = ParkingSpot::create(this);
    addChild(parkingSpot_, kParkingSpot);
  }
  parkingSpot_->setPosition(calcPositionFromTile({0, height - 1}) + kParkingPlace);
  removeChild(street_);
  street_ = Street::create(this);
  addChild(street_, kStreet);
  updateAreaInfo();
}

void AreaStore::layOutDoor() {
  const auto height = static_cast<float>(getMapHeight());
  in_ = {{kInColumn, height}, {kInColumn, height - 1}};
  out_ = {{kOutColumn, height}, {kOutColumn, height - 1}};
  removeChild(door_);
  door_ = Sprite::createWithFrame("store_door.png");
  if (!door_) return;
  door_->setAnchorPoint(0, 0);
  door_->setFlippedX(true);
  door_->setPosition(calcPositionFromTile(in_.outside) + kDoorShift);
  addChild(door_, kDoor);
}

void AreaStore::showDecoObjects() {
  if (street_) street_->setVisible(getState() == kNormal);
}

void AreaStore::hideDecoObjects() {
  if (street_) street_->setVisible(false);
}

void AreaStore::setState(int state) {
  Area::setState(state);
  if (state != kNormal) removeGuestAll();
  showDecoObjects();
}

void AreaStore::clear() {
  removeGuestAll();
  if (parkingSpot_) parkingSpot_->setSpace(0);
  for (EmpObject* employee : present(employees_)) employee->removeFromParent();
}

// --- Guests

void AreaStore::step(float elapsed) {
  Area::step(elapsed);
  if (guestInterval_ <= 0) return;
  guestWait_ += elapsed;
  if (guestWait_ < guestInterval_) return;
  guestWait_ = 0;
  insertGuest();
}

void AreaStore::insertGuest() {
  if (getState() != kNormal) return;
  const int no = bag_.draw();
  if (GuestObject* guest = no ? GuestObject::create(no, this) : nullptr) insertChaObject(guest, in_.outside);
}

void AreaStore::seatGuests() {
  for (size_t i = (tables_.size() + 1) / 2; i > 0; --i) {
    const int no = bag_.draw();
    const Ptr<GuestObject> guest = no ? GuestObject::create(no, this) : nullptr;
    if (!guest || !guest->beginAtTable()) return;
  }
}

void AreaStore::onPopularUpdate(int, int customerTime) { guestInterval_ = static_cast<float>(customerTime); }

void AreaStore::attachEmployee(EmpObject* employee) { keep(employees_, employee); }
void AreaStore::attachGuest(GuestObject* guest) { keep(guests_, guest); }
void AreaStore::attachDelivery(DeliveryObject* delivery) { keep(deliveries_, delivery); }

void AreaStore::removeGuestAll() {
  for (GuestObject* guest : present(guests_)) guest->vanish();
}

void AreaStore::releaseFixedObject(FixedObject* object) {
  for (GuestObject* guest : present(guests_)) {
    if (guest->isUsing(object)) guest->vanish();
  }
}

ChaObject* AreaStore::findCharObjectContainsTouch(Touch* touch) {
  for (EmpObject* employee : present(employees_)) {
    const bool isThere = employee->getType() == EmpObject::kStaff && employee->isVisible();
    if (isThere && employee->containsTouch(touch)) return employee;
  }
  for (GuestObject* guest : present(guests_)) {
    if (guest->containsTouch(touch)) return guest;
  }
  for (DeliveryObject* delivery : present(deliveries_)) {
    if (delivery->containsTouch(touch)) return delivery;
  }
  return nullptr;
}

// --- What can be reached from the door

bool AreaStore::isOpen(const Door& door) const {
  return field_.get(static_cast<int>(door.inside.x), static_cast<int>(door.inside.y)) == PathGrid::kFree;
}

const AreaStore::Door* AreaStore::getWayIn() const {
  return isOpen(in_) ? &in_ : isOpen(out_) ? &out_ : nullptr;
}

const AreaStore::Door* AreaStore::getWayOut() const {
  return isOpen(out_) ? &out_ : isOpen(in_) ? &in_ : nullptr;
}

void AreaStore::refreshAStarMapAll() {
  Area::refreshAStarMapAll();
  findReachable();
}

void AreaStore::findReachable() {
  counters_.clear();
  tables_.clear();
  AStar finder;
  finder.setMap(field_, getMapWidth(), getMapHeight());
  const Door* door = getWayIn();
  reachable_ = door ? finder.findRegion(whole(door->inside)) : PathGrid();
  for (FixedObject* object : getFixedObjects(FixedObject::kField)) {
    if (object->getIsFocused()) continue;
    if (auto* table = dynamic_cast<FixedObjectTable*>(object)) tables_.emplace_back(table);
    auto* counter = dynamic_cast<FixedObjectCounter*>(object);
    if (!counter || !counter->getIsRunabled()) continue;
    if (!isReachable(counter->getGuestTileCoordinate())) {
      counter->setIsRunabled(false);
      continue;
    }
    const auto path = finder.findPath(whole(door->inside), whole(counter->getGuestTileCoordinate()));
    counter->setAStarDepth(static_cast<int>(path.size()));
    counters_.emplace_back(counter);
  }
}

bool AreaStore::isReachable(const Point& tile) const {
  return reachable_.get(whole(tile).x, whole(tile).y) == PathGrid::kFree;
}

// --- Seats and food

FixedObjectTable* AreaStore::findTable(const Point& tile) const {
  return dynamic_cast<FixedObjectTable*>(findFieldFixedObjectAtTileByType(
      static_cast<int>(tile.x), static_cast<int>(tile.y), ObjectKind::Table));
}

FixedObjectChair* AreaStore::findChair(const Point& tile, int direction) const {
  return dynamic_cast<FixedObjectChair*>(findFieldFixedObjectAtTileByTypeWithDirection(
      static_cast<int>(tile.x), static_cast<int>(tile.y), ObjectKind::Chair, direction));
}

FixedObjectChair* AreaStore::findEatabledChairRand() const {
  std::vector<FixedObjectChair*> chairs;
  for (const FixedObjectTable* table : present(tables_)) {
    if (FixedObjectChair* chair = table->getLinkedChairRand()) chairs.push_back(chair);
  }
  return pick(chairs);
}

void AreaStore::addEatableTable(FixedObjectTable* table) { keep(tables_, table); }
void AreaStore::removeEatableTable(FixedObjectTable* table) { letGo(tables_, table); }

template <class Test>
FixedObjectKeepTable* AreaStore::findKeepTableRand(Test test) const {
  std::vector<FixedObjectKeepTable*> found;
  for (FixedObject* object : getFixedObjects(FixedObject::kField)) {
    if (object->getProcessType() != FixedObject::kKeepTable || !object->isCtrEnabled()) continue;
    auto* table = static_cast<FixedObjectKeepTable*>(object);
    if (test(*table)) found.push_back(table);
  }
  return pick(found);
}

FixedObjectKeepTable* AreaStore::findKeepTableHaveFoodRand(int foodNo) const {
  return findKeepTableRand(
      [=](const FixedObjectKeepTable& table) { return table.getFood() && table.getFoodNo() == foodNo; });
}

FixedObjectKeepTable* AreaStore::findKeepTableHaveFoodByTypeRand(int foodType) const {
  return findKeepTableRand([=](const FixedObjectKeepTable& table) {
    if (table.getFoodNum() < 1) return false;
    const GrowObjData* food = DataManager::Instance().getGrowObjData(table.getFoodNo());
    return food && food->getType() == foodType;
  });
}

FixedObjectKeepTable* AreaStore::findKeepTableUsedRand() const {
  return findKeepTableRand([](const FixedObjectKeepTable& table) { return table.getFood(); });
}

FixedObjectKeepTable* AreaStore::findKeepTableEmptyRand() const {
  return findKeepTableRand([](const FixedObjectKeepTable& table) { return !table.getFood(); });
}

// --- Limits and staff

void AreaStore::updateAreaInfo() {
  staff_.fill(0);
  auto add = [this](const FixedObjData* data) {
    if (!data || !data->getIsStaff()) return;
    int& bonus = staff_[data->getType() - ObjectKind::Manager];
    bonus = std::clamp(bonus + data->getAbility(), -kMostBonus, kMostBonus);
  };
  for (FixedObject* object : getFixedObjects(FixedObject::kField)) add(&object->getData());
  for (const auto& [no, count] : ObjectInven::Instance().getAll())
    add(DataManager::Instance().getFixedObjData(no));
  if (user_ == &LoginUser::Instance()) user_->setCrew(user_->getCrewCount(), getMaxCrewCount());
  if (parkingSpot_) parkingSpot_->setSpace(calcFixedObjectCountByNo(ObjectNo::DeliveryStand));
}

int AreaStore::getCookTableCount() const {
  const Objects& objects = getFixedObjects(FixedObject::kField);
  return static_cast<int>(std::ranges::count_if(
      objects, [](const FixedObject* object) { return isCookTable(object->getData().getType()); }));
}

int AreaStore::getKeepTableCount() const { return calcFixedObjectCountByType(ObjectKind::KeepTable); }

int AreaStore::getMaxCookTableCountAll() const {
  const AreaExpandData* data = DataManager::Instance().getAreaExpandDataByLevel(kStore, getMapLevel());
  return getStaffBonus(ObjectKind::Chef) + (data ? data->getCookTableLimitNum() : 0);
}

int AreaStore::getMaxKeepTableCountByPopular() const {
  return DataManager::Instance().getPopularDataKeepTableLimitNum(user_->getMaxPopular());
}

int AreaStore::getMaxKeepTableCountAll() const {
  return getStaffBonus(ObjectKind::Manager) + getMaxKeepTableCountByPopular();
}

int AreaStore::getMaxCrewCount() const {
  const AreaExpandData* data = DataManager::Instance().getAreaExpandDataByLevel(kStore, getMapLevel());
  return getStaffBonus(ObjectKind::Headhunter) + (data ? data->getCrewLimitCount() : 0);
}
