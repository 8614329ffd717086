#include "world/Guest.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/Marrowgate3.h"
#include "core/MyUtil.h"
#include "core/Rules.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/scene/Action.h"
#include "world/Crew.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectCounter.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectTable.h"

namespace {

constexpr float kStateStep = 0.2f;
constexpr float kFadeTime = 0.4f;
constexpr int kFoodTypes = 3;
constexpr float kFirstFoodDelay = 2, kNextFoodDelay = 0.5f;

// In the restaurants of buddies and of the game's makers, guests eat without buying.
bool isForShow() {
  return Marrowgate3::isVisiting() || LoginUser::Instance().getUserType() == UserType::Promotion;
}

}  // namespace

GuestObject* GuestObject::create(int no, AreaStore* store) { return make<GuestObject>(no, store); }

bool GuestObject::init(int no, AreaStore* store) {
  if (!ChaObject::init(no, store)) return false;
  store_ = store;
  store->attachGuest(this);
  setState(kNew);
  return true;
}

GuestObject::~GuestObject() {
  leaveCounter();
  leaveTable();
}

float GuestObject::getOrderDelay() const {
  const int bonus = store_ ? store_->getStaffBonus(ObjectKind::Escort) : 0;
  return static_cast<float>(rules::orderTime(bonus));
}

float GuestObject::getEatDelay() const {
  const int bonus = store_ ? store_->getStaffBonus(ObjectKind::Digest) : 0;
  return static_cast<float>(rules::eatTime(bonus));
}

void GuestObject::setState(int state) {
  ChaObject::setState(state);
  switch (state) {
    case kEntering:
    case kToCounter:
    case kLeavingFed:
      return setLook(kWalks);
    case kLeavingHungry:
      setLook(kWalksAngrily);
      return startBalloonTextByType(kSayOutHungry, 0);
    case kLeavingWithFood:
      return setLook(kWalksWithBag);
    case kToChair:
      return setLook(kWalksToTable);
    case kRefused:
    case kServed:
      setLook(state == kRefused ? kWaitsInVain : kStands);
      stateWait_ = getOrderDelay();
      if (EmpObject* staff = counter_ ? counter_->getEmployee() : nullptr)
        staff->setState(state == kServed ? kSell : kNoSell);
      return schedule(&GuestObject::stateStep, kStateStep);
    case kEating:
      setLook(kEats);
      stateWait_ = getEatDelay();
      return schedule(&GuestObject::stateStep, kStateStep);
  }
}

void GuestObject::stateStep(float elapsed) {
  stateElapsed_ += elapsed;
  if (getRemainStateTimeSec() > 0) return;
  unschedule(&GuestObject::stateStep);
  if (getState() == kEating) return standUp();
  leaveCounter();
  if (getState() == kServed) return goToTable();
  leave();
}

void GuestObject::arrived() {
  switch (getState()) {
    case kEntering:
      // In a slow frame the guest can arrive while still fading in, and the next walk would stop the fade-in.
      setOpacity(255);
      return goToCounter();
    case kToCounter:
      return order();
    case kToChair:
      return sitDown();
    case kLeavingHungry:
    case kLeavingWithFood:
    case kLeavingFed:
      return goOut();
  }
}

// --- Coming in

void GuestObject::onEnter() {
  ChaObject::onEnter();
  if (getState() == kNew) enter();
}

void GuestObject::enter() {
  const AreaStore::Door* door = store_ ? store_->getWayIn() : nullptr;
  if (!door) return vanish();
  setPositionWithTileCoordinate(findPositionFromTileCoordinate(door->outside), door->outside);
  setZOrder(calcZOrder());
  setState(kEntering);
  toMove(door->inside);
  setOpacity(0);
  runAction(Actions::fadeIn(kFadeTime));
}

// --- To the counter

// Returns the nearest counter without a queue. If all have queues, the one with the shortest wait.
FixedObjectCounter* GuestObject::findCounter() const {
  FixedObjectCounter* best = nullptr;
  float shortest = 0;
  for (const WeakPtr<FixedObjectCounter>& counter : store_->getEnableCounterArray()) {
    if (!counter) continue;
    const float wait = counter->waitTimeSecByGuest();
    const bool nearer = wait == 0 && best && counter->getAStarDepth() < best->getAStarDepth();
    if (best && (shortest == 0 ? !nearer : wait >= shortest)) continue;
    best = counter.get();
    shortest = wait;
  }
  return best;
}

void GuestObject::goToCounter() {
  FixedObjectCounter* counter = findCounter();
  if (!counter) return leave();
  counter_ = counter;
  counter->attachGuest(this);
  setState(kToCounter);
  toMove(counter->getGuestTileCoordinate());
}

void GuestObject::order() {
  if (!counter_ || !counter_->getIsRunabled() || counter_->isGuest()) return leave();
  // Leaves if there was no way to the counter.
  if (getTileCoordinate() != counter_->getGuestTileCoordinate()) return leave();
  if (counter_->getDirection() == 0) setDirection(2);
  if (counter_->getDirection() == 1) setDirection(3);
  hasFood_ = buyFood();
  setState(hasFood_ ? kServed : kRefused);
}

bool GuestObject::buyFood() {
  const bool forReal = !isForShow();
  FixedObjectChair* chair = store_->findEatabledChairRand();
  if (forReal) startBalloonTextByType(kSayOrder, 0);
  int64_t total = 0;
  meal_ = 0;
  for (int type = 0; type < kFoodTypes; ++type) {
    FixedObjectKeepTable* table = store_->findKeepTableHaveFoodByTypeRand(type);
    const GrowObjData* food = table ? DataManager::Instance().getGrowObjData(table->getFoodNo()) : nullptr;
    if (!food) continue;
    if (meal_ == 0) meal_ = food->getNo();
    if (!forReal) continue;
    startBalloonFood(type, food->getNo(), food->getCost(),
                     kFirstFoodDelay + kNextFoodDelay * static_cast<float>(type));
    table->addFood(food->getNo(), -1);
    table->addFoodSell(1, chair ? 1 : 0);
    total += food->getCost();
  }
  const int64_t tip = rules::tip(total, store_->getStaffBonus(ObjectKind::Entertainer));
  tip_ = chair ? Value::toInteger(tip) : 0;
  if (meal_ == 0) return false;
  if (chair) takeChair(chair);
  return true;
}

void GuestObject::leaveCounter() {
  if (!counter_) return;
  counter_->detatchGuest(this);
  counter_ = nullptr;
}

// --- To the table

void GuestObject::takeChair(FixedObjectChair* chair) {
  store_->removeEatableTable(chair->getLinkedTable());
  chair_ = chair;
}

void GuestObject::goToTable() {
  if (!chair_) return leave();
  setState(kToChair);
  toMove(chair_->getTileCoordinate());
}

void GuestObject::sitDown() {
  if (chair_ && getTileCoordinate() != chair_->getTileCoordinate()) {
    leaveTable();
    return leave();
  }
  FixedObjectTable* table = getTable();
  if (!table || table->isFood()) {
    chair_ = nullptr;  // else `vanish` would offer the table to other guests, though one is eating there
    return vanish();
  }
  const Ptr<GuestObject> alive = this;
  removeFromParent(false);
  eat();
  if (Marrowgate3::isVisiting()) return;
  if (tip_ > 0) return startBalloonTip(tip_);
  startBalloonTextByType(kSayEat, 0);
}

void GuestObject::eat() {
  chair_->addGuest(this);
  getTable()->addFood(meal_);
  hasEaten_ = true;
  setState(kEating);
}

bool GuestObject::beginAtTable() {
  const FixedObjectKeepTable* dish = store_->findKeepTableUsedRand();
  FixedObjectChair* chair = dish ? store_->findEatabledChairRand() : nullptr;
  if (!chair) return false;
  meal_ = dish->getFoodNo();
  takeChair(chair);
  setState(kToChair);
  eat();
  stateElapsed_ = stateWait_ * static_cast<float>(MyUtil::random_real(0, 0.8));
  return true;
}

void GuestObject::standUp() {
  const Ptr<GuestObject> alive = this;
  const Point tile = chair_ ? chair_->getTileCoordinate() : getTileCoordinate();
  leaveTable();
  removeFromParent(false);
  store_->insertChaObject(this, tile);
  leave();
}

void GuestObject::leaveTable() {
  if (!chair_) return;
  FixedObjectTable* table = getTable();
  if (getState() == kEating) {
    chair_->removeGuest();
    if (table) table->removeFood();
  }
  if (table && store_) store_->addEatableTable(table);
  chair_ = nullptr;
}

// --- Going out

void GuestObject::leave() {
  leaveCounter();
  setState(hasEaten_ ? kLeavingFed : hasFood_ ? kLeavingWithFood : kLeavingHungry);
  const AreaStore::Door* door = store_ ? store_->getWayOut() : nullptr;
  if (!door) return vanish();
  toMove(door->inside);
}

void GuestObject::goOut() {
  const AreaStore::Door* door = store_ ? store_->getWayOut() : nullptr;
  if (!door || getTileCoordinate() != door->inside) return vanish();
  setPositionWithTileCoordinate(getPosition(), door->outside);
  setLook(hasEaten_ ? kWalks : hasFood_ ? kWalksWithBag : kWalksAngrily);
  setDirection(0);
  glideTo(findPositionFromTileCoordinate(door->outside), kSecondsPerTile);
  runAction(Actions::fadeOut(kFadeTime));
}

void GuestObject::vanish() {
  const Ptr<GuestObject> alive = this;
  leaveCounter();
  leaveTable();
  removeFromParent();
}

FixedObjectTable* GuestObject::getTable() const { return chair_ ? chair_->getLinkedTable() : nullptr; }

bool GuestObject::isUsing(const FixedObject* object) const {
  return counter_.get() == object || chair_.get() == object || getTable() == object;
}

void GuestObject::onExit() {
  logLine("guestexit");
  ChaObject::onExit();
}
