#include "world/Street.h"

#include <algorithm>
#include <array>

#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "world/Area.h"
#include "world/Crew.h"

namespace {

constexpr int kLeastWait = 2, kLongestWait = 5;
constexpr int kLanes = 4;
constexpr float kFirstLane = 1, kLaneWidth = 0.7f;  // in tiles
constexpr int kMostCars = 3;
constexpr float kCarDistance = 0.75f;

class Passer : public ChaObject {
 public:
  bool init(int no, Area* area, const std::array<Point, 3>& way) {
    if (!ChaObject::init(no, area)) return false;
    way_ = way;
    setPosition(way.front());
    return true;
  }

  void walkOn() {
    const Point& from = way_[next_ - 1];
    const Point& to = way_[next_];
    setLook(kWalks);
    setDirection(to.y > from.y ? (to.x > from.x ? 2 : 3) : (to.x > from.x ? 1 : 0));
    const float seconds = from.distance(to) / getArea()->getTileSize().width * kSecondsPerTileWidth;
    glideTo(to, seconds);
    if (next_ == 1) runAction(Actions::fadeIn(kFadeTime));
    if (next_ + 1 == way_.size())
      runAction(Actions::sequence({Actions::delay(seconds - kFadeTime), Actions::fadeOut(kFadeTime)}));
  }

 protected:
  void stepDone() override {
    if (++next_ < way_.size()) return walkOn();
    removeFromParent();
  }

 private:
  static constexpr float kSecondsPerTileWidth = 1, kFadeTime = 0.5f;
  std::array<Point, 3> way_;
  size_t next_ = 1;
};

std::array<Point, 3> findWay(const Area& area, int lane) {
  const auto width = static_cast<float>(area.getMapWidth()), height = static_cast<float>(area.getMapHeight());
  const float out = kFirstLane + kLaneWidth * static_cast<float>(lane);
  const float x = out * area.getTileSize().width / 2, y = out * area.getTileSize().height / 2;
  auto middle = [&area](float column, float row) {
    return area.calcPositionFromTile({column, row}) + Point{0, area.getTileSize().height / 2};
  };
  std::array<Point, 3> way{middle(0, height) - Point{x, y}, middle(width, height) - Point{0, 2 * y},
                           middle(width, 0) + Point{x, -y}};
  if (lane % 2 == 1) std::swap(way.front(), way.back());
  return way;
}

}  // namespace

Street* Street::create(Area* area) { return make<Street>(area); }

bool Street::init(Area* area) {
  area_ = area;
  return Node::init();
}

void Street::onEnter() {
  Node::onEnter();
  insertStep(0);
}

void Street::onExit() {
  logLine("streetexit");
  Node::onExit();
}

void Street::insertStep(float) {
  insertGuest();
  scheduleOnce(&Street::insertStep, static_cast<float>(MyUtil::random_int(kLeastWait, kLongestWait)));
}

void Street::insertGuest() {
  const int no = guests_.draw(), lane = MyUtil::get_rand() % kLanes;
  Passer* passer = no ? make<Passer>(no, area_, findWay(*area_, lane)) : nullptr;
  if (!passer) return;
  addChild(passer, lane);
  passer->walkOn();
}

ParkingSpot* ParkingSpot::create(Area* area) { return make<ParkingSpot>(area); }

bool ParkingSpot::init(Area* area) {
  area_ = area;
  return Node::init();
}

void ParkingSpot::setSpace(int cars) {
  const int wanted = std::clamp(cars, 0, kMostCars);
  while (getSpace() > wanted) {
    removeChild(cars_.back());
    cars_.pop_back();
  }
  while (getSpace() < wanted) {
    const int before = getSpace();
    addCar();
    if (getSpace() == before) return;
  }
}

void ParkingSpot::addCar() {
  const ChaObjData* data = DataManager::Instance().getDeliveryData(0);
  DeliveryObject* car = data ? DeliveryObject::create(data->getNo(), area_) : nullptr;
  if (!car) return;
  const Size tile = area_->getTileSize();
  // The first car stands farthest right: the mission buttons may cover the places left of it.
  const float place = kCarDistance * static_cast<float>(kMostCars - getSpace());
  car->setPosition(place * tile.width, -place * tile.height);
  addChild(car, static_cast<int>(Director::instance().getWinSize().height - car->getPositionY()));
  cars_.emplace_back(car);
}

DeliveryObject* ParkingSpot::getCar() const {
  for (DeliveryObject* car : cars_) {
    if (car->getState() == ChaObject::kReady) return car;
  }
  return nullptr;
}
