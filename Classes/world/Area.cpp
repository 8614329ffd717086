#include "world/Area.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "core/Marrowgate3.h"
#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Director.h"
#include "world/Character.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectCook.h"

namespace {

// `kFirstZoom` says how far the map is zoomed in at first: 0 is the smallest scale, 1 is kMaxScale.
constexpr float kMaxScale = 2, kFirstZoom = 0.1f;
constexpr float kTapRange = 12;
constexpr uint8_t kOpaque = 255, kTranslucent = 77;
constexpr Point kWallMapPlace{-6, 0};
// How far the camera can look beyond the map, in tile heights.
constexpr float kMargin = 8, kMarginBelow = 6, kFarmSky = 8, kStoreSky = 14;
constexpr float kBarHeight = 50;
constexpr float kPictureShift = 6;
constexpr std::initializer_list<int> kFrontToBack = {FixedObject::kField, FixedObject::kWallDeco,
                                                     FixedObject::kWallTile, FixedObject::kBottomTile};

bool isDrag(const Touch& touch) { return touch.getLocation().distance(touch.getStartLocation()) > kTapRange; }

void cut(TileLayer* layer, const TileMap* map, int width, int height) {
  if (!layer) return;
  for (int y = 0; y < map->getMapHeight(); ++y) {
    for (int x = 0; x < map->getMapWidth(); ++x) {
      if (x >= width || y >= height) layer->removeTileAt(x, y);
    }
  }
}

}  // namespace

Area::~Area() {
  if (user_) user_->detachAreaLevel(this);
}

bool Area::init(AreaDelegate* delegate, int type, const std::string& fieldMap, const std::string& wallMap,
                Sprite* top, Sprite* bottom) {
  if (!BaseLayer::init()) return false;
  setAnchorPoint(0, 0);
  const bool visiting = Marrowgate3::isVisiting();
  user_ = visiting ? static_cast<User*>(&BuddyUser::Instance()) : &LoginUser::Instance();
  user_->attachAreaLevel(this);
  delegate_ = delegate;
  type_ = type;
  fieldFile_ = fieldMap;
  wallFile_ = wallMap;
  top_ = top;
  bottom_ = bottom;
  if (top) addChild(top, kTopPicture);
  if (bottom) addChild(bottom, kBottomPicture);
  auto addLayer = [this](Ptr<Node>& layer, Depth depth) {
    layer = Node::create();
    addChild(layer, depth);
  };
  addLayer(layers_[FixedObject::kBottomTile - 1], kBottomTiles);
  addLayer(layers_[FixedObject::kWallTile - 1], kWallTiles);
  addLayer(layers_[FixedObject::kWallDeco - 1], kWallDecos);
  addLayer(layers_[FixedObject::kField - 1], kObjects);
  addLayer(balloonLayer_, kBalloons);
  addLayer(progressLayer_, kProgress);
  addLayer(menuLayer_, kMenus);
  return true;
}

// --- The map

void Area::setMapLevel(int level) {
  const AreaExpandData* data = DataManager::Instance().getAreaExpandDataByLevel(type_, level);
  if (!data || std::min(data->getWidth(), data->getHeight()) < 1 ||
      std::max(data->getWidth(), data->getHeight()) >= PathGrid::kSide)
    return;
  if (!loadMaps(data->getWidth(), data->getHeight())) return;
  mapLevel_ = level;
  layOutCamera();
  layOut();
  showThings();
  refreshAStarMapAll();
}

bool Area::loadMaps(int width, int height) {
  TileMap* field = TileMap::create(fieldFile_);
  TileLayer* ground = field ? field->getLayer("Ground") : nullptr;
  if (!ground) return false;
  mapWidth_ = width;
  mapHeight_ = height;
  removeChild(fieldMap_);
  removeChild(wallMap_);
  fieldMap_ = field;
  ground_ = ground;
  cut(ground, field, width, height);
  addChild(field, kFieldMap);
  wallMap_ = wallFile_.empty() ? nullptr : TileMap::create(wallFile_);
  if (!wallMap_) return true;
  for (const char* wall : {"Wall1", "Wall2"}) cut(wallMap_->getLayer(wall), wallMap_, width, height);
  wallMap_->setPosition(kWallMapPlace);
  addChild(wallMap_, kWallMap);
  return true;
}

void Area::layOutCamera() {
  const Size tile = getTileSize(), window = Director::instance().getWinSize();
  const float sky = type_ == kStore ? kStoreSky : kFarmSky;
  const float left = calcCornerOfTile(0, mapHeight_ - 1).x - kMargin * tile.height;
  const float right = calcCornerOfTile(mapWidth_ - 1, 0).x + tile.width + kMargin * tile.height;
  const float below = calcCornerOfTile(mapWidth_ - 1, mapHeight_ - 1).y - kMarginBelow * tile.height;
  const float above = calcCornerOfTile(0, 0).y + (1 + sky) * tile.height;
  view_ = {left, below, right - left, above - below};
  setContentSize(view_.size);
  setScale(1);
  minScale_ = std::max(window.width / view_.size.width, window.height / view_.size.height);
  setPosition((window.width - view_.size.width) / 2 - left, (window.height - view_.size.height) / 2 - below);
  setScaleWithCenter(minScale_ + (kMaxScale - minScale_) * kFirstZoom,
                     convertToNodeSpace({window.width / 2, window.height / 2}));
  // Keeps the back corner and its balloons below the buttons at the upper edge.
  setPosition(clampPosition(getPosition() - Point{0, kBarHeight}));
}

void Area::showThings() {
  constexpr float kBeside = 110, kBelow = 8;
  const float above = type_ == kStore ? 135 : 195;  // balloons on the farm stand higher
  const Objects& things = getFixedObjects(FixedObject::kField);
  if (things.empty()) return;
  const Size window = Director::instance().getWinSize();
  const auto findWay = [&](float Point::*axis, float from, float to) {
    const auto place = [&](const FixedObject* thing) {
      return convertToWorldSpace(thing->getPosition()).*axis;
    };
    const auto [first, last] = std::ranges::minmax(things | std::views::transform(place));
    if (last - first > to - from) return (from + to - first - last) / 2;
    return std::max(from - first, 0.0f) + std::min(to - last, 0.0f);
  };
  setPosition(clampPosition(getPosition() + Point{findWay(&Point::x, kBeside, window.width - kBeside),
                                                  findWay(&Point::y, kBelow, window.height - above)}));
}

void Area::layOutPictures(float above, float below) {
  const Size& map = fieldMap_->getContentSize();
  const float width = map.width + 2 * kMargin * getTileSize().height + 2 * kPictureShift;
  auto place = [&](Sprite* picture, float anchor, float edge, float distance) {
    if (!picture || picture->getContentSize().width <= 0) return;
    const float scale = width / picture->getContentSize().width;
    picture->setScale(scale);
    picture->setAnchorPoint(0.5f, anchor);
    picture->setPosition(map.width / 2 + kPictureShift, edge + distance * scale);
  };
  place(top_, 1, map.height, above);
  place(bottom_, 0, calcCornerOfTile(mapWidth_ - 1, mapHeight_ - 1).y, -below);
}

// Loading the map removes the guests and resets the view, so an area that has not grown keeps its map.
void Area::onAreaLevelUpdate(int farmLevel, int storeLevel) {
  const int level = type_ == kStore ? storeLevel : farmLevel;
  if (level != mapLevel_) setMapLevel(level);
}

void Area::setObjectsVisible(bool visible) {
  for (Node* layer : layers_) layer->setVisible(visible);
  if (fieldMap_) fieldMap_->setVisible(visible);
  if (wallMap_) wallMap_->setVisible(visible);
}

// --- Tiles

Size Area::getTileSize() const { return fieldMap_ ? fieldMap_->getTileSize() : Size{}; }

Point Area::calcCornerOfTile(int x, int y) const { return ground_ ? ground_->getPositionAt(x, y) : Point{}; }

Point Area::calcPositionFromTile(const Point& tile) const {
  return calcCornerOfTile(static_cast<int>(tile.x), static_cast<int>(tile.y)) +
         Point{getTileSize().width / 2, 0};
}

bool Area::checkTileCoordinate(const Point& tile) const {
  return tile.x >= 0 && tile.y >= 0 && tile.x < static_cast<float>(mapWidth_) &&
         tile.y < static_cast<float>(mapHeight_);
}

Point Area::findTileCoordinate(const Point& world, FixedObject* object) const {
  if (!fieldMap_) return {};
  const Point place = fieldMap_->convertToNodeSpace(world);
  const Size tile = getTileSize();
  const float across = place.x / tile.width - static_cast<float>(fieldMap_->getMapWidth()) / 2;
  const float down = static_cast<float>(fieldMap_->getMapHeight()) - place.y / tile.height;
  int x = static_cast<int>(down + across), y = static_cast<int>(down - across);
  if (x < 0) {
    y -= x;
  } else if (y < 0) {
    x -= y;
  }
  const int width = object->getData().getWidth(), height = object->getData().getHeight();
  x = std::max(std::clamp(x, 0, mapWidth_ - 1), width - 1);
  y = std::max(std::clamp(y, 0, mapHeight_ - 1), height - 1);
  if (object->isHanging()) {
    if (x != y) object->setDirection(x > y ? 0 : 1);
    const bool right = x >= y, left = y >= x;
    if (right) y = height - 1;
    if (left) x = width - 1;
  }
  const Point free{static_cast<float>(x), static_cast<float>(y)};
  if (!isTile(object->getData().getType())) return free;
  // A floor tile or wallpaper snaps to the one under the finger, to take its place.
  for (const FixedObject* other : getFixedObjects(object->getFixedType())) {
    const auto [right, bottom] = other->getTileCoordinate();
    const bool isHere = x <= right && x > right - width && y <= bottom && y > bottom - height;
    const bool isAtItsWall = !object->isHanging() || other->getDirection() == object->getDirection();
    if (other != object && isHere && isAtItsWall) return other->getTileCoordinate();
  }
  return free;
}

// --- Camera

Point Area::clampPosition(const Point& position) const {
  const Size window = Director::instance().getWinSize();
  auto clamp = [scale = getScale()](float place, float from, float length, float room) {
    return std::max(std::min(place, -from * scale), room - (from + length) * scale);
  };
  return {clamp(position.x, view_.minX(), view_.size.width, window.width),
          clamp(position.y, view_.minY(), view_.size.height, window.height)};
}

void Area::setScaleWithCenter(float scale, const Point& center) {
  const Point old = center * getScale();
  setScale(std::clamp(scale, minScale_, kMaxScale));
  setPosition(clampPosition(getPosition() + old - center * getScale()));
}

void Area::comeCloser(float elapsed) {
  constexpr float kSeconds = 0.25f;
  const float way = (kMaxScale - minScale_) * kFirstZoom, goal = minScale_ + way;
  setScaleWithCenter(std::min(getScale() + way * elapsed / kSeconds, goal), closerTo_);
  if (getScale() >= goal) unschedule(&Area::comeCloser);
}

void Area::bringIntoView(const FixedObject& object) {
  constexpr float kBeside = 110, kBelow = 132, kAbove = 133, kOver = 175, kCounters = 40;
  constexpr Size kExit{210, 95};
  const float scale = ObjectMenu::scaleFor(getScale());
  const Size window = Director::instance().getWinSize();
  const Point place = object.convertToWorldSpace(object.getMoveHandlePosition());
  Point seen{std::max(std::min(place.x, window.width - kBeside * scale), kBeside * scale),
             std::min(place.y, window.height - kCounters - kAbove * scale)};
  const float fromCorner = Node::mirrored() ? seen.x : window.width - seen.x;
  const bool inCorner = fromCorner < kExit.width + kBeside * scale;
  seen.y = std::max(seen.y, kBelow * scale + (inCorner ? kExit.height : 0));
  const Point before = getPosition(), wanted = before + seen - place;
  setPosition(clampPosition(wanted));
  if (!inserted_ && !edited_) return;
  // Where the area ends, the buttons stand above the object instead.
  object.raiseMenu(wanted.y > getPosition().y + 1 ? kOver * scale : 0);
  moved_ = moved_ + getPosition() - before;
  carriedTo_ = place + getPosition() - before;
}

void Area::moveBack() {
  const Point way = std::exchange(moved_, {});
  const Rect window{{}, Director::instance().getWinSize()};
  if (window.contains(carriedTo_ - way)) setPosition(clampPosition(getPosition() - way));
}

FixedObject* Area::getCarried() const {
  return state_ == kInsert ? inserted_.get() : state_ == kEdit ? edited_.get() : nullptr;
}

void Area::setScale(float scale) {
  const bool wasWhole = isMinScale(), changes = scale != getScale();
  BaseLayer::setScale(scale);
  if (FixedObject* carried = getCarried()) carried->followMe();
  if (!changes || state_ != kNormal || !isShown()) return;
  if (isMinScale() == wasWhole) return;
  balloonLayer_->setVisible(wasWhole);
  if (wasWhole) {
    delegate_->refreshUI();
  } else {
    delegate_->removeUIAll();
  }
}

// --- Touches

void Area::resetTouch() {
  taps_ = false;
  selected_ = nullptr;
  unschedule(&Area::comeCloser);
}

void Area::onTouchesBegan(const std::vector<Touch*>& touches) {
  resetTouch();
  taps_ = true;
  FixedObject* carried = getCarried();
  if (carried && carried->isCtrEnabled() && carried->containsTouch(touches.front())) selected_ = carried;
}

void Area::onTouchesMoved(const std::vector<Touch*>& touches) {
  if (touches.size() > 1) return pinch(touches[0], touches[1]);
  moved_ = {};  // the player has chosen the view
  const Touch* touch = touches.front();
  if (selected_) {
    const Point tile = findTileCoordinate(touch->getLocation(), selected_);
    setFixedObjectPositionWithCheck(selected_, calcPositionFromTile(tile), tile);
    if (const auto* chair = dynamic_cast<const FixedObjectChair*>(selected_.get()))
      selected_->setDirection(chair->directionToTable());
    return;
  }
  setPosition(clampPosition(getPosition() + touch->getLocation() - touch->getPreviousLocation()));
}

void Area::pinch(const Touch* first, const Touch* second) {
  if (isDrag(*first) || isDrag(*second)) taps_ = false;  // two thumbs that tap are never quite still
  selected_ = nullptr;
  const Point a = first->getLocation(), b = second->getLocation();
  const float before = first->getPreviousLocation().distance(second->getPreviousLocation());
  if (before > 0) setScaleWithCenter(getScale() * a.distance(b) / before, convertToNodeSpace((a + b) * 0.5f));
  if (const FixedObject* carried = getCarried()) bringIntoView(*carried);
  moved_ = {};
}

void Area::onTouchesEnded(const std::vector<Touch*>& touches) {
  if (taps_) {
    if (isDrag(*touches.front())) {
      delegate_->endObjectStateWindow();
    } else {
      tap(touches.front());
    }
  }
  if (const FixedObject* carried = selected_ ? getCarried() : nullptr) bringIntoView(*carried);
  selected_ = nullptr;
}

void Area::tap(Touch* touch) {
  if (state_ == kNormal) {
    if (isMinScale() && !balloonLayer_->isVisible()) {
      closerTo_ = convertToNodeSpace(touch->getLocation());
      return schedule(&Area::comeCloser);
    }
    const bool visiting = user_ != &LoginUser::Instance();
    FixedObject* object =
        visiting ? findFixedObjectContainsTouch(touch, kFrontToBack)
                 : findFixedObjectContainsTouch(touch, {FixedObject::kField, FixedObject::kWallDeco});
    // Balloons hang in front of everybody.
    const bool isOnBalloon = object && object->hasBalloonAt(touch);
    if (const Ptr<ChaObject> character = isOnBalloon ? nullptr : findCharObjectContainsTouch(touch)) {
      delegate_->endObjectStateWindow();
      character->playSound();
      return character->startBalloonTextByTouch();
    }
    if (!object) return delegate_->endObjectStateWindow();
    return delegate_->touch_result(object);
  }
  if (state_ == kInsert) return;
  if (selected_) return selectStaffAt(touch);
  FixedObject* object = findFixedObjectContainsTouch(touch, kFrontToBack);
  if (state_ == kSelect) {
    if (object) delegate_->touch_result(object);
    return;
  }
  if (edited_ && !edited_->isCtrEnabled()) return;
  if (edited_ && edited_->getIsPlaceEnabled() && object && object != edited_)
    return delegate_->touch_result(object);
  delegate_->touch_result_empty();
}

void Area::selectStaffAt(Touch* touch) {
  if (edited_->isModified()) return;
  for (FixedObject* object : getFixedObjects(FixedObject::kField)) {
    if (object == edited_ || !object->getData().getIsStaff() || !object->isCtrEnabled() ||
        !object->containsTouch(touch))
      continue;
    delegate_->touch_result_empty();
    return delegate_->touch_result(object);
  }
}

FixedObject* Area::findFixedObjectContainsTouch(Touch* touch, std::initializer_list<int> fixedTypes) const {
  for (int type : fixedTypes) {
    if (edited_ && edited_->getFixedType() == type && edited_->isCtrEnabled() &&
        edited_->containsTouch(touch))
      return edited_;
    if (!getLayer(type)->isVisible()) continue;
    FixedObject* person = nullptr;
    bool isBusy = false;
    for (FixedObject* object : getFixedObjects(type)) {
      if (object->getOpacity() != kOpaque || !object->containsTouch(touch)) continue;
      if (!object->isCtrEnabled()) {
        isBusy = true;
        continue;
      }
      if (state_ == kNormal || !object->getData().getIsStaff()) return object;
      if (!person) person = object;
    }
    if (person) return person;
    if (isBusy) return nullptr;  // the player doesn't mean the floor below it
  }
  return nullptr;
}

// --- States and time

void Area::setState(int state) {
  resetTouch();
  auto fade = [this](int fixedType, uint8_t opacity) {
    for (FixedObject* object : getFixedObjects(fixedType)) object->setOpacity(opacity);
  };
  if (state_ == kInsert || state_ == kEdit) {
    for (FixedObject* object : all_) object->setIsDrawSpace(false);
    fade(FixedObject::kField, kOpaque);
    fade(FixedObject::kWallDeco, kOpaque);
  }
  state_ = state;
  balloonLayer_->setVisible(state == kNormal);
  const FixedObject* carried = state == kInsert ? inserted_ : state == kEdit ? edited_ : nullptr;
  if (!carried) return;
  const int type = carried->getFixedType();
  for (FixedObject* object : getFixedObjects(type)) object->setIsDrawSpace(true);
  if (type == FixedObject::kField) return;
  fade(FixedObject::kField, kTranslucent);
  if (type != FixedObject::kWallDeco) fade(FixedObject::kWallDeco, kTranslucent);
}

void Area::step(float) {
  const int64_t now = MyUtil::gettimeofdaysec();
  for (const Ptr<FixedObject>& object : Objects(getFixedObjects(FixedObject::kField))) object->process(now);
}

void Area::onObjectInvenUpdate(int no, int) {
  const FixedObjData* data = DataManager::Instance().getFixedObjData(no);
  if (data && data->getIsStaff()) updateAreaInfo();
}

// --- Looking things up

FixedObject* Area::findFixedObjectContainsObjectKeyWithNo(int objectKey, int no) const {
  if (objectKey == 0) return nullptr;
  for (FixedObject* object : all_) {
    if (object->getObjectKey() == objectKey && object->getNo() == no) return object;
  }
  return nullptr;
}

template <class Test>
FixedObject* Area::findFieldFixedObjectAt(int x, int y, Test test) const {
  const Point tile{static_cast<float>(x), static_cast<float>(y)};
  for (FixedObject* object : getFixedObjects(FixedObject::kField)) {
    if (object->getTileCoordinate() == tile && test(*object)) return object;
  }
  return nullptr;
}

FixedObject* Area::findFieldFixedObjectAtTileByNo(int x, int y, int no) const {
  return findFieldFixedObjectAt(x, y, [=](const FixedObject& object) { return object.getNo() == no; });
}

FixedObject* Area::findFieldFixedObjectAtTileByType(int x, int y, int recordType) const {
  return findFieldFixedObjectAt(
      x, y, [=](const FixedObject& object) { return object.getData().getType() == recordType; });
}

FixedObject* Area::findFieldFixedObjectAtTileByTypeWithDirection(int x, int y, int recordType,
                                                                 int direction) const {
  return findFieldFixedObjectAt(x, y, [=](const FixedObject& object) {
    return object.getData().getType() == recordType && object.getDirection() == direction;
  });
}

std::vector<FixedObject*> Area::findFixedObjectsByNo(int no) const {
  std::vector<FixedObject*> found;
  std::copy_if(all_.begin(), all_.end(), std::back_inserter(found),
               [=](const FixedObject* object) { return object->getNo() == no; });
  return found;
}

std::vector<FixedObject*> Area::findFixedObjectsByType(int recordType) const {
  std::vector<FixedObject*> found;
  std::copy_if(all_.begin(), all_.end(), std::back_inserter(found),
               [=](const FixedObject* object) { return object->getData().getType() == recordType; });
  return found;
}

int Area::calcFixedObjectCountByNo(int no) const { return static_cast<int>(findFixedObjectsByNo(no).size()); }

int Area::calcFixedObjectCountByType(int recordType) const {
  return static_cast<int>(findFixedObjectsByType(recordType).size());
}

// Searches row by row from the object's tile back to the map's first tile, then from the map's last tile back
// to the object.
FixedObject* Area::findFixedObjectNear(FixedObject* object) const {
  auto place = [this](const FixedObject* at) {
    return static_cast<int>(at->getTileCoordinate().y) * mapWidth_ +
           static_cast<int>(at->getTileCoordinate().x);
  };
  FixedObject* nearest = nullptr;
  int least = 0;
  for (FixedObject* other : getFixedObjects(object->getFixedType())) {
    if (other == object || other->getNo() != object->getNo() || !other->isCtrEnabled()) continue;
    int distance = place(object) - place(other);
    if (distance <= 0) distance += mapWidth_ * mapHeight_;
    if (nearest && distance >= least) continue;
    nearest = other;
    least = distance;
  }
  return nearest;
}

// --- Helping a buddy

namespace {
void changeCare(const Area& area, FixedObject::ProcessType type, int from, int to) {
  for (FixedObject* object : area.getFixedObjects(FixedObject::kField)) {
    if (object->getProcessType() == type && object->getCareState() == from) object->setCareState(to);
  }
}
}  // namespace

void Area::limitCareRequest() {
  changeCare(*this, FixedObject::kGrow, FixedObject::kCarePossible, FixedObject::kNoCare);
}

void Area::unlimitCareRequest() {
  changeCare(*this, FixedObject::kGrow, FixedObject::kNoCare, FixedObject::kCarePossible);
}

void Area::limitCrewRequest() {
  changeCare(*this, FixedObject::kCook, FixedObject::kCarePossible, FixedObject::kNoCare);
  changeCare(*this, FixedObject::kCook, FixedObject::kCareTimedOut, FixedObject::kNoCare);
}

void Area::unlimitCrewRequest() {
  for (FixedObject* object : getFixedObjects(FixedObject::kField)) {
    auto* stove = dynamic_cast<FixedObjectCook*>(object);
    const bool cooks =
        stove && stove->getData().getCrewEnable() != 0 && stove->getState() == FixedObject::kRunning;
    if (cooks && stove->getCareState() == FixedObject::kNoCare)
      stove->setCareState(stove->isCareRequestTimeout() ? FixedObject::kCareTimedOut
                                                        : FixedObject::kCarePossible);
  }
}
