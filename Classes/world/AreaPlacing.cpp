// How objects, characters and rewards are placed on an area, moved and removed.
#include <algorithm>
#include <cmath>
#include <functional>

#include "core/MyUtil.h"
#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "world/Area.h"
#include "world/Character.h"
#include "world/DropObject.h"

namespace {

constexpr int kDropZ = 1'000'000, kFogZ = 1'000'001, kInsertedZ = 1'000'002, kEditedZ = 1'000'003;
constexpr int kObjectTag = 0, kCharacterTag = 1, kDropTag = 2;
constexpr int kFogFrames = 12;
constexpr float kFogFrameTime = 0.05f;
constexpr float kHopRange = 40, kHopHeight = 25, kHopTime = 0.7f, kDropFadeTime = 0.1f;
constexpr int kHops = 2;

int x(const Point& tile) { return static_cast<int>(tile.x); }
int y(const Point& tile) { return static_cast<int>(tile.y); }

}  // namespace

// --- Free tiles

const PathGrid* Area::findGrid(const FixedObject* object) const {
  const int direction = object->getDirection();
  const bool onWall = direction == 0 || direction == 1;
  switch (object->getFixedType()) {
    case FixedObject::kBottomTile:
      return &bottomTiles_;
    case FixedObject::kWallTile:
      return onWall ? &wallTiles_[direction] : nullptr;
    case FixedObject::kWallDeco:
      return onWall ? &wallDecos_[direction] : nullptr;
    case FixedObject::kField:
      return &field_;
    default:
      return nullptr;
  }
}

PathGrid* Area::findGrid(const FixedObject* object) {
  return const_cast<PathGrid*>(std::as_const(*this).findGrid(object));
}

bool Area::isBlankedTile(const FixedObject* object, const Point& tile) const {
  const PathGrid* grid = findGrid(object);
  return grid && checkTileCoordinate(tile) && grid->get(x(tile), y(tile)) == PathGrid::kFree;
}

bool Area::isEnableSpace(const FixedObject* object) const {
  const PathGrid* grid = findGrid(object);
  if (!grid) return true;
  const FixedObjData& data = object->getData();
  const int right = x(object->getTileCoordinate()), bottom = y(object->getTileCoordinate());
  if (data.getType() == ObjectKind::FishingPlace && bottom >= data.getHeight())
    return false;  // jetties stand only at the water's edge
  if (object->isHanging() && !object->isAtItsWall()) return false;
  for (int i = 0; i < data.getWidth(); ++i) {
    for (int j = 0; j < data.getHeight(); ++j) {
      if (grid->get(right - i, bottom - j) != PathGrid::kFree) return false;
    }
  }
  return true;
}

// Finds the floor tile or wallpaper at the place of `object`, if it has another design and no request about
// it is under way.
FixedObject* Area::findFixedObjectUnder(const FixedObject* object) const {
  const int type = object->getData().getType();
  if (!isTile(type)) return nullptr;
  for (FixedObject* other : all_) {
    const bool same = other != object && other->getData().getType() == type &&
                      other->getNo() != object->getNo() && other->getKey() == 0 &&
                      other->getTileCoordinate() == object->getTileCoordinate();
    if (same && (type != ObjectKind::WallTile || other->getDirection() == object->getDirection()))
      return other;
  }
  return nullptr;
}

bool Area::isAllInstallObjectEnable(int fixedType) const {
  const Objects& objects = getFixedObjects(fixedType);
  return std::all_of(objects.begin(), objects.end(),
                     [](const FixedObject* object) { return object->isCtrEnabled(); });
}

int Area::calcMaxInstallFixedObjectCount(int no) const {
  const FixedObjData* data = DataManager::Instance().getFixedObjData(no);
  if (!data || data->getWidth() < 1 || data->getHeight() < 1) return 0;
  const float across = static_cast<float>(mapWidth_) / static_cast<float>(data->getWidth());
  const float down = static_cast<float>(mapHeight_) / static_cast<float>(data->getHeight());
  return static_cast<int>(data->getType() == ObjectKind::WallTile ? across + down : across * down);
}

// --- The grids of taken tiles

void Area::refreshAStarMap(int fixedType) {
  switch (fixedType) {
    case FixedObject::kBottomTile:
      bottomTiles_.clear(mapWidth_, mapHeight_);
      break;
    case FixedObject::kField:
      field_.clear(mapWidth_, mapHeight_);
      break;
    default:
      for (PathGrid& grid : fixedType == FixedObject::kWallTile ? wallTiles_ : wallDecos_)
        grid.clear(mapWidth_, mapHeight_);
  }
  const Objects& objects = getFixedObjects(fixedType);
  for (const FixedObject* object : objects) {
    PathGrid* grid = object->getIsFocused() ? nullptr : findGrid(object);
    if (grid) object->placeToAStarMap(*grid);
  }
  for (FixedObject* object : objects) {
    if (!object->getIsFocused()) object->refresh();
  }
}

void Area::refreshAStarMapAll() {
  // Taps look for the object in front first.
  std::ranges::stable_sort(byType_[FixedObject::kField - 1], std::greater(), &FixedObject::getZOrder);
  for (int type :
       {FixedObject::kField, FixedObject::kBottomTile, FixedObject::kWallTile, FixedObject::kWallDeco})
    refreshAStarMap(type);
}

// --- Adding and removing objects

void Area::addFixedObjectArray(FixedObject* object) {
  object->backup();
  all_.emplace_back(object);
  byType_[object->getFixedType() - 1].emplace_back(object);
}

void Area::checkPlace(FixedObject* object) {
  object->setIsPlaceEnabled(isEnableSpace(object) || findFixedObjectUnder(object));
  object->refresh();
}

void Area::setFixedObjectPositionWithCheck(FixedObject* object, const Point& position, const Point& tile) {
  object->setPositionWithTileCoordinate(position, tile);
  checkPlace(object);
}

void Area::placeFixedObject(FixedObject* object, const Point& tile, bool refresh) {
  setFixedObjectPositionWithCheck(object, calcPositionFromTile(tile), tile);
  getLayer(object->getFixedType())->addChild(object, object->calcZOrder(), kObjectTag);
  addFixedObjectArray(object);
  if (refresh) refreshAll();
}

void Area::refreshAll() {
  refreshAStarMapAll();
  updateAreaInfo();
}

void Area::dropFixedObject(FixedObject* object) {
  releaseFixedObject(object);
  startFogEffect(object->getPosition());
  std::erase(byType_[object->getFixedType() - 1], object);
  std::erase(all_, object);
  object->removeFromParent();
}

void Area::unplaceFixedObject(FixedObject* object, bool refresh) {
  const Ptr<FixedObject> alive = object;
  dropFixedObject(object);
  if (refresh) refreshAll();
}

void Area::storeFixedObjectByType(int recordType, bool refresh) {
  for (const Ptr<FixedObject> object : findFixedObjectsByType(recordType)) {
    const bool isKnown = object->getObjectKey() > 0;  // the server knows the object
    if (isKnown) ObjectInven::Instance().add(object->getNo(), 1);
    dropFixedObject(object);
  }
  if (refresh) refreshAll();
}

// --- Objects that the player places or moves

void Area::insertFixedObject(FixedObject* object) {
  const Size window = Director::instance().getWinSize();
  insertFixedObject(object, findTileCoordinate({window.width / 2, window.height / 2}, object));
}

void Area::insertFixedObject(FixedObject* object, const Point& tile) {
  inserted_ = object;
  object->setIsDrawSpace(true);
  setFixedObjectPositionWithCheck(object, calcPositionFromTile(tile), tile);
  getLayer(object->getFixedType())->addChild(object, kInsertedZ, kObjectTag);
  object->showInsertMenu();
  object->setIsFocused(true);
  startFogEffect(object->getPosition());
}

void Area::uninsertFixedObject() {
  const Ptr<FixedObject> object = std::exchange(inserted_, nullptr);
  if (object) {
    object->hideInsertMenu();
    object->setIsFocused(false);
    startFogEffect(object->getPosition());
    object->removeFromParent();
  }
  setState(kNormal);
}

void Area::placeInsertedFixedObject() {
  const Ptr<FixedObject> object = std::exchange(inserted_, nullptr);
  if (!object) return;
  object->hideInsertMenu();
  object->setIsFocused(false);
  object->reorder2(object->calcZOrder());
  addFixedObjectArray(object);
  startFogEffect(object->getPosition());
  refreshAll();
  SoundManager::Instance().playSound(SoundManager::kBuildComplete, false);
}

void Area::editFixedObject(FixedObject* object) {
  if (edited_) uneditFixedObject();
  edited_ = object;
  object->backup();
  object->reorder2(kEditedZ);
  object->showEditMenu();
  object->setIsFocused(true);
  startFogEffect(object->getPosition());
  refreshAStarMapAll();
}

void Area::uneditFixedObject() {
  const Ptr<FixedObject> object = std::exchange(edited_, nullptr);
  if (!object) return;
  object->undo();
  object->refresh();
  object->setIsPlaceEnabled(true);
  putDown(object);
}

void Area::placeEditedFixedObject(FixedObject* object) {
  const Ptr<FixedObject> alive = object;
  edited_ = nullptr;
  putDown(object);
  SoundManager::Instance().playSound(SoundManager::kBuildComplete, false);
}

void Area::putDown(FixedObject* object) {
  object->hideEditMenu();
  object->setIsFocused(false);
  object->reorder2(object->calcZOrder());
  startFogEffect(object->getPosition());
  refreshAStarMapAll();
}

// --- Characters, rewards, clouds of dust

void Area::insertChaObject(ChaObject* character, const Point& tile) {
  character->setPositionWithTileCoordinate(character->findPositionFromTileCoordinate(tile), tile);
  getObjectLayer()->addChild(character, character->calcZOrder(), kCharacterTag);
}

void Area::insertDropObject(DropObject* drop, const Point& position, float delay) {
  drop->setPosition(position);
  getObjectLayer()->addChild(drop, kDropZ, kDropTag);
  const auto aside = static_cast<float>(MyUtil::random_real(-kHopRange, kHopRange));
  std::vector<Action*> steps;
  if (delay > 0) {
    drop->setOpacity(0);
    steps = {Actions::delay(delay), Actions::fadeIn(kDropFadeTime)};
  }
  steps.push_back(Actions::jumpTo(kHopTime, position + Point{aside, 0}, kHopHeight, kHops));
  steps.push_back(Actions::call({drop, &DropObject::callback}));
  drop->runAction(Actions::sequence(steps));
}

void Area::removeDropObject(DropObject* drop) { getObjectLayer()->removeChild(drop); }

void Area::startFogEffect(const Point& position) {
  Sprite* fog = Sprite::createWithFrame("effect_fog_00.png");
  if (!fog) return;
  fog->setAnchorPoint(0.5f, 0);
  fog->setPosition(position);
  getObjectLayer()->addChild(fog, kFogZ);
  std::vector<Ptr<SpriteFrame>> frames;
  for (int i = 1; i <= kFogFrames; ++i) {
    if (SpriteFrame* frame = SpriteFrameCache::instance().get(fmtStr("effect_fog_%02d.png", i)))
      frames.emplace_back(frame);
  }
  fog->runAction(Actions::sequence({Actions::animate(frames, kFogFrameTime), Actions::removeSelf()}));
}
