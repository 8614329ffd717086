#include "World.h"

#include <filesystem>

#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/ResourcePack.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "ui/MyView.h"
#include "world/DropObject.h"

namespace {

LaunchOptions window(int width, int height) {
  LaunchOptions options = Play::defaults();
  options.width = width;
  options.height = height;
  return options;
}

class Hand : public Layer {
 public:
  bool init(AreaMultiplex* areas) {
    areas_ = areas;
    setTouchMode(TouchMode::AllAtOnce);
    setTouchEnabled(true);
    return Layer::init();
  }
  void onTouchesBegan(const std::vector<Touch*>& touches) override { area().onTouchesBegan(touches); }
  void onTouchesMoved(const std::vector<Touch*>& touches) override { area().onTouchesMoved(touches); }
  void onTouchesEnded(const std::vector<Touch*>& touches) override { area().onTouchesEnded(touches); }

 private:
  Area& area() { return *areas_->getCurrentArea(); }
  AreaMultiplex* areas_ = nullptr;
};

}  // namespace

World::World(int areaType, int level, int width, int height) : Play(window(width, height)) {
  const float wide = 480.0f * static_cast<float>(width) / static_cast<float>(height);
  Director::instance().getView()->setDesignSize({std::min(wide, 900.0f), 480});
  LanguageUtil::Instance().changeCurrentLanguage(2);
  DataManager::destroyInstance();
  for (const char* sheet : {"gameObject", "charCommon", "cloud", "menu", "menushare", "share", "game"})
    MyView::AddSpriteFramesWithFile(
        DownFileUtils::Instance().getFixedFullPath(std::string("images/") + sheet + ".plist"));
  for (const auto& pack : std::filesystem::directory_iterator(CONTENT_DIR "download/files/fluidImage/rpk"))
    RpkCache::sharedRpkCache().addMemFilesWithFile(
        DownFileUtils::Instance().getFluidFullPath("rpk/" + pack.path().filename().string()));

  farm_ = AreaFarm::create(this);
  store_ = AreaStore::create(this);
  areas_ = AreaMultiplex::create(farm_, store_);
  for (User* user :
       {static_cast<User*>(&LoginUser::Instance()), static_cast<User*>(&BuddyUser::Instance())}) {
    for (int type : {Area::kFarm, Area::kStore}) user->setAreaExpandLevel(type, level);
  }
  areas_->switchTo(areaType);
  scene()->addChild(areas_);
  scene()->addChild(make<Hand>(areas_.get()));
  frame();
}

World::~World() {
  scene()->removeAllChildren();
  areas_ = nullptr;
  farm_ = nullptr;
  store_ = nullptr;
  frame();
  RpkCache::purgeSharedRpkCache();
  DataManager::destroyInstance();
}

FixedObject* World::place(int no, int x, int y, int direction) {
  const FixedObjData* data = DataManager::Instance().getFixedObjData(no);
  if (!data) return nullptr;
  Area* area = areas_->areaAt(data->getAreaType());
  FixedObject* object = FixedObject::create(this, area, no, ++lastKey_, false);
  if (!object) return nullptr;
  object->setIsInstalled(true);
  object->setDirection(direction);
  area->placeFixedObject(object, {static_cast<float>(x), static_cast<float>(y)}, false);
  return object;
}

void World::settle() {
  for (Area* area : {static_cast<Area*>(farm_), static_cast<Area*>(store_)}) {
    area->refreshAStarMapAll();
    area->updateAreaInfo();
  }
}

Point World::find(const FixedObject& object) const { return object.convertToWorldSpace(object.getHotspot()); }

void World::touch_result(Node* object) {
  events.emplace_back(std::to_string(static_cast<FixedObject*>(object)->getNo()));
}

void World::fixedObjectMenuCallback(FixedObject* object, int tag) {
  events.push_back("menu " + std::to_string(object->getNo()) + " " + std::to_string(tag));
}

void World::dropObjectCallback(DropObject* drop) {
  events.push_back("drop " + std::to_string(drop->getValue()));
  drop->getParentArea()->removeDropObject(drop);
}
