#include "world/FixedObjectCook.h"

#include <algorithm>

#include "core/Marrowgate3.h"
#include "core/Rules.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "ui/IconFactory.h"
#include "world/Area.h"
#include "world/Balloon.h"
#include "world/Crew.h"

namespace {
constexpr int kEmployeeZ = -11;
}  // namespace

bool FixedObjectCook::init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) {
  if (!FixedObject::init(delegate, area, no, fromStorage)) return false;
  setState(kIdle);
  return true;
}

// The animation's section "cook" shows the stove with a cook in front of it, "cook_alone" only the stove.
const char* FixedObjectCook::getSuperAnimStateLabel(int state) const {
  constexpr const char* kAlone = "cook_alone";
  if (state != kRunning) return state == kDone ? "cook_complete" : "ready";
  const bool alone = (employee_ || !isFrontFree()) && getAnimation() && getAnimation()->hasSection(kAlone);
  return alone ? kAlone : "cook";
}

void FixedObjectCook::setState(int state) {
  endEmployeeCook();
  endBalloon(kReady);
  endBalloon(kState);
  FixedObject::setState(state);
  switch (state) {
    case kIdle:
      if (!Marrowgate3::isVisiting()) startBalloon(kReady);
      return setCareState(kNoCare);
    case kRunning:
      if (getData().getCrewEnable() != 0) setCareState(kCarePossible);
      return;
    case kDone:
      if (!Marrowgate3::isVisiting()) startBalloon(kState);
      if (getCareState() == kCareRunning) return setCareState(kCareDone);
      if (getCareState() != kCareDone) setCareState(kNoCare);
  }
}

void FixedObjectCook::setCareState(int state) {
  FixedObject::setCareState(state);
  endBalloon(kCrewEnable);
  endBalloon(kCrewDisable);
  endBalloon(kAvatar);
  endParticle();
  switch (state) {
    case kCarePossible:
      if (Marrowgate3::isVisiting()) startBalloon(kCrewEnable);
      return;
    case kCareRequested:
      return startBalloon(kAvatar);
    case kCareRunning:
      startParticle(ParticleFactory::kCrew);
      startEmployeeCook();
      if (Marrowgate3::isVisiting()) startBalloon(kAvatar);
      return;
    case kCareDone:
      startParticle(ParticleFactory::kCrewEnd);
      endEmployeeCook();
      if (Marrowgate3::isVisiting()) startBalloon(kAvatar);
      return;
    case kCareTimedOut:
      if (Marrowgate3::isVisiting()) startBalloon(kCrewDisable);
  }
}

Balloon* FixedObjectCook::createBalloon(BalloonSlot slot) const {
  if (slot != kState) return FixedObject::createBalloon(slot);
  return Balloon::createOutput(IconFactory::createFoodIcon(getFoodNo(), 0.36f), getOutputCount());
}

void FixedObjectCook::startCook(int64_t start, int64_t finish) {
  setTimes(start, finish);
  setState(kRunning);
}

void FixedObjectCook::resetCook() {
  setTimes(0, 0);
  setState(kIdle);
}

void FixedObjectCook::startCare(int64_t start, int64_t end) {
  setTimes(growStart_, end);
  setCareTimes(start, end);
  setCareState(kCareRunning);
}

void FixedObjectCook::process(int64_t now) {
  if (getState() != kRunning) return;
  growRemain_ = growFinish_ - now;
  if (growRemain_ <= 0) setState(kDone);
}

void FixedObjectCook::setGrow(const Growth& growth) {
  setTimes(growth.start, growth.end);
  setState(std::clamp<int>(growth.state, kIdle, kDone));
  setCareUser(growth.careUserId, growth.careUserNickname);
  setCareTimes(growth.careStart, growth.end);
  setCareState(growth.careState);
  if (growth.careState == kCarePossible && isCareRequestTimeout()) setCareState(kCareTimedOut);
  if (getState() != kIdle && growRemain_ == 0) setState(kDone);
}

bool FixedObjectCook::isCareRequestTimeout() const {
  return !rules::hasTimeForCrew(careRemain_, getData().getCrewProduceTime());
}

int FixedObjectCook::getMaterialNeed(int material) const {
  const GrowObjData* food = DataManager::Instance().getGrowObjData(getFoodNo());
  return food ? Value::toInteger(int64_t{food->requiredMaterialNum[material]} * getTotalOutputCount()) : 0;
}

int FixedObjectCook::getInstantlyCompleteCoupon() const {
  const GrowObjData* food = DataManager::Instance().getGrowObjData(getFoodNo());
  const bool byCrew = getCareState() >= kCareRunning;
  const int time = byCrew ? getData().getCrewProduceTime() : getData().getFoodProduceTime();
  if (!food) return 0;
  return Value::toInteger(
      rules::priceOfDish(growRemain_, time, int64_t{getTotalOutputCount()} * food->getCost()));
}

// --- The cook that a buddy has sent

void FixedObjectCook::startEmployeeCook() {
  endEmployeeCook();
  const CookTableData* data = DataManager::Instance().getCookTableData(getNo());
  EmpObject* employee =
      data ? EmpObject::create(data->getEmployeeNo(), getArea(), EmpObject::kCrew) : nullptr;
  if (!employee) return;
  employee_ = employee;
  addChild(employee, kEmployeeZ);
  employee->setState(ChaObject::kCook);
  placeEmployee();
  refresh();
}

void FixedObjectCook::endEmployeeCook() {
  if (employee_) employee_->removeFromParent();
  employee_ = nullptr;
}

void FixedObjectCook::setDirection(int direction) {
  FixedObject::setDirection(direction);
  placeEmployee();
}

void FixedObjectCook::placeEmployee() {
  if (!employee_ || getDirection() > 1) return;
  const Size tile = getArea()->getTileSize();
  const float x = tile.width * static_cast<float>(getData().getWidth() + 1) / 4;
  const float y = tile.height * static_cast<float>(getData().getHeight() - 1) / 4;
  const bool right = getDirection() == 1;
  employee_->setDirection(right ? 3 : 2);
  employee_->setPosition(right ? x : -x, y);
}

std::vector<Point> FixedObjectCook::getFront() const {
  std::vector<Point> front;
  const bool right = getDirection() == 1;
  const int length = right ? getData().getHeight() : getData().getWidth();
  for (int i = 0; i < length && getDirection() < 2; ++i) {
    const auto along = static_cast<float>(i);
    front.push_back(getTileCoordinate() + (right ? Point{1, -along} : Point{-along, 1}));
  }
  return front;
}

bool FixedObjectCook::isFrontFree() const {
  return !getArea() || std::ranges::all_of(getFront(), [&](const Point& tile) {
    return getArea()->isBlankedTile(this, tile);
  });
}

void FixedObjectCook::refresh() {
  FixedObject::refresh();
  if (employee_) employee_->setVisible(isFrontFree());
}
