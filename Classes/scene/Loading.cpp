#include "scene/Loading.h"

#include "app/SplashImageManager.h"
#include "core/DownFileUtils.h"
#include "core/ResourcePack.h"
#include "engine/services/Files.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/SplashPage.h"

namespace {

constexpr const char* kAllObjects = "fixedObject";
constexpr const char* kObjectPacks[] = {
    "farm_building",     "farm_decoration",   "farm_farmpen",   "farm_farmseed",     "farm_farmtile",
    "farm_fence",        "farm_fishingplace", "farm_fruittree", "farm_landscape",    "farm_storage",
    "store_bottomdeco",  "store_bottomtile",  "store_chair",    "store_chef",        "store_cooktable_a",
    "store_cooktable_b", "store_cooktable_c", "store_digest",   "store_entertainer", "store_escort",
    "store_headhunter",  "store_keeptable",   "store_manager",  "store_selltable",   "store_table",
    "store_walldeco",    "store_walltile",
};

std::string packPath(const std::string& name) {
  return DownFileUtils::Instance().getFluidFullPath("rpk/" + name + "_sam.rpk");
}
void loadPack(const std::string& name) { RpkCache::sharedRpkCache().addMemFilesWithFile(packPath(name)); }

struct Sheet {
  const char* name;
  int progress;
};
constexpr Sheet kFixedSheets[] = {
    {"charCommon", 9}, {"game", 11},      {"gameObject", 12}, {"marketmenu", 15},
    {"menu", 18},      {"mission", 21},   {"share", 23},      {"menushare", 24},
    {"cloud", 27},     {"invenmenu", 30}, {"story", 32},
};
constexpr Sheet kFluidSheets[] = {{"delivery", 34}, {"employee", 36}, {"guest", 38}};

}  // namespace

SplashPage* createSplashPage(bool visiting) {
  DownFileUtils& files = DownFileUtils::Instance();
  MyView::AddSpriteFramesWithFile(files.getFixedFullPath("images/gametip.plist"));
  const std::string picture = SplashImageManager::Instance().getFilePathWithNext(visiting);
  return SplashPage::create(std::string(files.getFullPath(picture)));
}

void loadGameContent(const std::function<void(int)>& progress) {
  progress(1);
  loadPack("bg");
  loadPack("character");
  if (Files::instance().exists(packPath(kAllObjects))) {
    loadPack(kAllObjects);
  } else {
    for (const char* kind : kObjectPacks) loadPack(std::string("fixedObject_") + kind);
  }
  loadPack("minigame_dice");
  loadPack("ui");
  progress(3);
  IconFactory::preloadFixedObjectIcon();
  progress(6);

  DownFileUtils& files = DownFileUtils::Instance();
  for (const auto& [name, percent] : kFixedSheets) {
    MyView::AddSpriteFramesWithFile(files.getFixedFullPath(std::string("images/") + name + ".plist"));
    progress(percent);
  }
  for (const auto& [name, percent] : kFluidSheets) {
    MyView::AddSpriteFramesWithFile(
        files.getFluidFullPath(std::string("aniImage/character/") + name + ".plist"));
    progress(percent);
  }
}
