#include "world/FixedObjectCounter.h"

#include <algorithm>

#include "data/DataManager.h"
#include "world/Area.h"
#include "world/Crew.h"
#include "world/Guest.h"

namespace {
constexpr int kEmployeeZ = -17;
constexpr Point kNowhere{-1, -1};
}  // namespace

bool FixedObjectCounter::init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) {
  if (!FixedObject::init(delegate, area, no, fromStorage)) return false;
  const SellTableData* data = DataManager::Instance().getSellTableData(no);
  EmpObject* employee =
      data ? EmpObject::create(data->getEmployeeNoRand(), area, EmpObject::kStaff) : nullptr;
  if (!employee) return true;
  employee_ = employee;
  addChild(employee, kEmployeeZ, kEmployeeZ);
  employee->setVisible(false);
  return true;
}

// --- The two sides of a counter. Counters work in the directions 0 and 1 only.

Point FixedObjectCounter::getEmployeeTileCoordinate() const {
  const Point& tile = getTileCoordinate();
  if (getDirection() == 0) return tile - Point{0, static_cast<float>(getData().getHeight())};
  if (getDirection() == 1) return tile - Point{static_cast<float>(getData().getWidth()), 0};
  return kNowhere;
}

Point FixedObjectCounter::getGuestTileCoordinate() const {
  if (getDirection() == 0) return getTileCoordinate() + Point{0, 1};
  if (getDirection() == 1) return getTileCoordinate() + Point{1, 0};
  return kNowhere;
}

Point FixedObjectCounter::getEmployeePosition() const {
  if (getDirection() > 1) return {};
  const Size tile = getArea()->getTileSize();
  const float x = tile.width * static_cast<float>(getData().getWidth() + 1) / 4;
  const float y = tile.height * static_cast<float>(3 * getData().getHeight() + 1) / 4;
  return {getDirection() == 0 ? x : -x, y};
}

void FixedObjectCounter::refresh() {
  FixedObject::refresh();
  if (!getArea()) return;
  if (employee_) {
    employee_->setDirection(getDirection());
    employee_->setPosition(getEmployeePosition());
  }
  setIsRunabled(getArea()->isBlankedTile(this, getEmployeeTileCoordinate()) &&
                getArea()->isBlankedTile(this, getGuestTileCoordinate()));
}

void FixedObjectCounter::setIsRunabled(bool runabled) {
  FixedObject::setIsRunabled(runabled);
  if (employee_) employee_->setVisible(runabled);
}

// --- The queue

void FixedObjectCounter::attachGuest(GuestObject* guest) { queue_.emplace_back(guest); }

void FixedObjectCounter::detatchGuest(GuestObject* guest) {
  if (guest->isOrdering() && employee_) employee_->setState(ChaObject::kReady);
  std::erase_if(queue_, [=](const WeakPtr<GuestObject>& queued) { return !queued || queued.get() == guest; });
}

bool FixedObjectCounter::isGuest() const {
  return std::any_of(queue_.begin(), queue_.end(),
                     [](const WeakPtr<GuestObject>& guest) { return guest && guest->isOrdering(); });
}

float FixedObjectCounter::waitTimeSecByGuest() const {
  float seconds = 0;
  for (const WeakPtr<GuestObject>& guest : queue_) {
    if (!guest) continue;
    if (guest->isOrdering()) seconds += guest->getRemainStateTimeSec();
    if (guest->getState() == ChaObject::kToCounter)
      seconds += guest->getRemainMoveTimeSec() + guest->getOrderDelay();
  }
  return seconds;
}
