#include "world/AreaFarm.h"

#include <algorithm>

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "core/ObjectKinds.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "engine/graphics/Sprite.h"
#include "world/CloudLayer.h"
#include "world/FixedObjectStore.h"

namespace {
constexpr int kMostPurify = 99999;
constexpr float kAbove = 230, kBelow = 160;

constexpr const char *kTop = "images/farm_bg_top.png", *kBottom = "images/farm_bg_bottom.png";

std::string fluid(const std::string& name) { return DownFileUtils::Instance().getFluidFullPath(name); }
}  // namespace

void AreaFarm::preparePictures() {
  for (const char* name : {kTop, kBottom}) TextureCache::instance().prepare(fluid(name));
}

AreaFarm* AreaFarm::create(AreaDelegate* delegate) { return make<AreaFarm>(delegate); }

bool AreaFarm::init(AreaDelegate* delegate) {
  Sprite* top = Sprite::create(fluid(kTop));
  Sprite* bottom = Sprite::create(fluid(kBottom));
  scenery_ = CustomSuperAnimNode::create("farm_bg_top.sam", fluid("aniImage/bg/farm_bg_top.plist"));
  if (top && scenery_) {
    scenery_->setPosition(top->getContentSize().width / 2, top->getContentSize().height / 2);
    scenery_->Play();
    top->addChild(scenery_);
  }
  if (!Area::init(delegate, kFarm, fluid("tilemaps/farm_field.tmx"), {}, top, bottom)) return false;
  clouds_ = CloudLayer::create();
  addChild(clouds_, kClouds);
  return true;
}

// Lays the river behind the farm, and the hedge along its two near edges, in pieces.
void AreaFarm::layOutEdges() {
  constexpr int kLength = 4, kPiecesBeyond = 4, kPictures = 3;
  constexpr float kHedgeBelow = 40;
  if (edges_) edges_->removeFromParent();
  edges_ = Node::create();
  auto lay = [this](const std::string& name, float x, float y) {
    Sprite* piece = Sprite::create(fluid("images/farm_" + name + ".png"));
    if (!piece) return;
    piece->setAnchorPoint(0, 0);
    piece->setPosition(x, y);
    edges_->addChild(piece);
  };
  for (int x = 0; x < mapWidth_ + kPiecesBeyond * kLength; x += kLength)
    lay(fmtStr("river_%d", x / kLength % kPictures), calcCornerOfTile(x, -1).x,
        calcCornerOfTile(x + kLength - 1, -1).y);
  for (int x = 0; x < mapWidth_; x += kLength)
    lay("hedge_left", calcCornerOfTile(x, mapHeight_ - 1).x,
        calcCornerOfTile(x + kLength - 1, mapHeight_ - 1).y - kHedgeBelow);
  for (int y = 0; y < mapHeight_; y += kLength) {
    const Point corner = calcCornerOfTile(mapWidth_ - 1, y + kLength - 1);
    lay("hedge_right", corner.x, corner.y - kHedgeBelow);
  }
  addChild(edges_, kRiver);
}

void AreaFarm::layOut() {
  layOutPictures(kAbove, kBelow);
  layOutEdges();
  clouds_->reset();
  clouds_->setContentSize(view_.size);
  clouds_->setPosition(view_.origin);
  clouds_->start();
}

void AreaFarm::setObjectsVisible(bool visible) {
  Area::setObjectsVisible(visible);
  clouds_->setVisible(visible);
  if (!scenery_) return;
  scenery_->setVisible(visible);
  if (visible) {
    scenery_->resumeAnimation();
  } else {
    scenery_->pauseAnimation();
  }
}

void AreaFarm::setWeather(int weather) {
  const bool wet = weather == CloudLayer::kRain || weather == CloudLayer::kSnow;
  clouds_->setCloudType(wet ? weather : CloudLayer::kPlain);
}

// Objects under construction, or not yet confirmed by the server, pollute but neither purify nor add storage.
void AreaFarm::updateAreaInfo() {
  pollution_ = purify_ = storageVolume_ = 0;
  for (FixedObject* object : getFixedObjects()) {
    const FixedObjData& data = object->getData();
    pollution_ = Value::toInteger(int64_t{pollution_} + data.getPollution());
    if (object->getObjectKey() == 0 || !object->getIsInstalled()) continue;
    purify_ = std::min(purify_ + data.getPurify(), kMostPurify);
    storageVolume_ = Value::toInteger(int64_t{storageVolume_} + data.getVolume());
    if (object->getNo() == ObjectNo::HarvestHouse) object->refresh();
  }
  user_->setPollution(pollution_, purify_);
  user_->setMaterialStorageVolume(storageVolume_);
}

void AreaFarm::onAreaLevelUpdate(int farmLevel, int storeLevel) {
  Area::onAreaLevelUpdate(farmLevel, storeLevel);
  const AreaExpandData* data = DataManager::Instance().getAreaExpandDataByLevel(kStore, storeLevel);
  if (!data) return;
  for (FixedObject* object : findFixedObjectsByNo(ObjectNo::Restaurant)) {
    if (auto* building = dynamic_cast<FixedObjectStore*>(object))
      building->setLevel(data->getBuildingShape());
  }
}
