#include "ui/IconFactory.h"

#include <iterator>

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "engine/services/Files.h"
#include "ui/MyView.h"

namespace {

// For each `ObjectKind`, from 1 on: what the names of its icon sheets begin with.
constexpr const char* kFamilies[] = {
    "fixedObjectFarm_farmpen",      "fixedObjectFarm_farmseed",     "fixedObjectFarm_fruittree",
    "fixedObjectFarm_fishingplace", "fixedObjectFarm_storage",      "fixedObjectFarm_building",
    "fixedObjectFarm_deco",         "fixedObjectFarm_landscape",    "fixedObjectStore_cooktable_a",
    "fixedObjectStore_cooktable_b", "fixedObjectStore_cooktable_c", "fixedObjectStore_keeptable",
    "fixedObjectStore_selltable",   "fixedObjectStore_table",       "fixedObjectStore_chair",
    "fixedObjectStore_walltile",    "fixedObjectStore_bottomtile",  "fixedObjectStore_walldeco",
    "fixedObjectStore_bottomdeco",  "fixedObjectFarm_farmtile",     "fixedObjectFarm_fence",
    "fixedObjectStore_manager",     "fixedObjectStore_chef",        "fixedObjectStore_escort",
    "fixedObjectStore_digest",      "fixedObjectStore_entertainer", "fixedObjectStore_headhunter"};

constexpr const char* kParticles[] = {  // in the order of ParticleFactory::Effect
    "care_proc",    "care_end", "crew_proc", "crew_end",   "material_harvest", "material_midharvest",
    "food_harvest", "get_xp",   "get_gold",  "get_coupon", "use_coupon"};

Sprite* icon(const std::string& frame, const char* sheet, float scale) {
  if (sheet && !SpriteFrameCache::instance().has(frame)) {
    MyView::AddSpriteFramesWithFile(
        DownFileUtils::Instance().getFluidFullPath(std::string("images/icon/") + sheet + ".plist"));
  }
  Sprite* sprite = Sprite::createWithFrame(frame);
  if (sprite) sprite->setScale(scale);
  return sprite;
}

}  // namespace

void IconFactory::preloadFixedObjectIcon() {
  std::vector<int> highest;
  for (size_t family = 0; family < std::size(kFamilies); ++family) {
    DataManager::Instance().runQuery(
        fmtStr("SELECT MAX(no) FROM fixedObjectT WHERE type=%d", static_cast<int>(family) + 1), highest);
    if (highest.empty()) continue;
    int serial = highest[0] / 10 % 1000;
    for (int first = 0; first <= serial / 100 * 100; first += 100) {
      std::string sheet = DownFileUtils::Instance().getFluidFullPath(
          fmtStr("images/icon/%s_%d.plist", kFamilies[family], first));
      if (Files::instance().exists(sheet)) MyView::AddSpriteFramesWithFile(sheet);
    }
  }
}

Sprite* IconFactory::createFixedObjectIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getFixedObjData(no);
  return data ? icon(data->getMenuIconName(), nullptr, scale) : nullptr;
}

Sprite* IconFactory::createAreaExpandIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getAreaExpandData(no);
  if (!data) return nullptr;
  Sprite* own =
      icon(fmtStr("menuicon_expand_%d_%d.png", data->getType(), data->getLevel()), "areaExapnd", scale);
  return own ? own : icon(fmtStr("menuicon_expand_%d_0.png", data->getType()), "areaExapnd", scale);
}

Sprite* IconFactory::createCollectionIcon(int no, float scale) {
  return icon(fmtStr("collection_%02d.png", no), "collection", scale);
}

Sprite* IconFactory::createChargeIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getChargeData(no);
  std::string name = data ? data->getImageName() : no == kCoupons ? "coupon_0" : "gold_0";
  return icon(name + ".png", "charge", scale);
}

Sprite* IconFactory::createFoodIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getGrowObjData(no);
  return data ? icon(fmtStr("food_%d_%d.png", data->getType(), data->getKind()), "food", scale) : nullptr;
}

Sprite* IconFactory::createEmptyFoodIcon(int, float scale) { return icon("emptyfood.png", "food", scale); }

Sprite* IconFactory::createItemIcon(int no, float scale) {
  return icon(fmtStr("item_%03d.png", no), "item", scale);
}

Sprite* IconFactory::createMaterialIconByType(int type, float scale) {
  return icon(fmtStr("material_%d.png", type), "material", scale);
}

Sprite* IconFactory::createMaterialIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getGrowObjData(no);
  return data ? createMaterialIconByType(data->getType(), scale) : nullptr;
}

Sprite* IconFactory::createMissionIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getMissionData(no);
  return data ? icon(fmtStr("ms_icon_%03d.png", data->getIconNo()), "mission", scale) : nullptr;
}

Sprite* IconFactory::createDailySubMissionIcon(int no, float scale) {
  const auto* data = DataManager::Instance().getDailySubMissionData(no);
  return data ? icon(fmtStr("ms_icon_%03d.png", data->getIconNo()), "mission", scale) : nullptr;
}

ParticleSystem* ParticleFactory::create(int effect) {
  if (effect < 0 || effect >= static_cast<int>(std::size(kParticles))) return nullptr;
  ParticleSystem* particles = ParticleSystem::create(
      DownFileUtils::Instance().getFixedFullPath(std::string("particles/") + kParticles[effect] + ".plist"));
  if (particles) particles->setPositionType(ParticlePosition::Grouped);
  return particles;
}
