#include "protocol/PlacedObjects.h"

#include <algorithm>
#include <set>

#include "app/LocalPushManager.h"
#include "core/Contract.h"
#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "data/PhotoDB.h"
#include "engine/graphics/SpriteFrame.h"
#include "protocol/AnswerList.h"
#include "scene/Game.h"
#include "world/Area.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectMsg.h"
#include "world/FixedObjectNormal.h"

namespace {

struct PlaceNames {
  const char *x, *y, *direction;
};
constexpr PlaceNames kLoginNames{"pos_x", "pos_y", "object_direction"}, kInstallNames{"x", "y", "direction"};

struct ObjectList {
  const char* name;
  int area;
  int progress;
};
constexpr ObjectList kLists[] = {{"store_b_list", Area::kStore, 55},  {"store_w_list", Area::kStore, 60},
                                 {"store_wd_list", Area::kStore, 65}, {"store_o_list", Area::kStore, 70},
                                 {"store_f_list", Area::kStore, 75},  {"farm_b_list", Area::kFarm, 80},
                                 {"farm_o_list", Area::kFarm, 85},    {"farm_f_list", Area::kFarm, 90}};

// `tile` is the one with the largest x and y among the tiles that the object covers.
bool fits(const Area& area, const FixedObjData& data, const Point& tile) {
  return area.checkTileCoordinate(tile) && tile.x >= data.getWidth() - 1 && tile.y >= data.getHeight() - 1;
}

FixedObject* placeListed(int areaType, const Json::Value& entry, const PlaceNames& names) {
  const int no = Value::integer(entry, "object_no");
  const FixedObjData* data = DataManager::Instance().getFixedObjData(no);
  if (!data) return nullptr;
  const Point tile(Value::integer(entry, names.x), Value::integer(entry, names.y));
  Game* game = Game::getInstance();
  Area* area = game->getArea(areaType);
  if (data->getAreaType() != areaType || !fits(*area, *data, tile)) {
    logLine("object %d cannot stand on %.0f, %.0f of area %d", no, tile.x, tile.y, areaType);
    return nullptr;
  }
  FixedObject* object = game->createFixedObjectWithObjectKey(no, Value::integer(entry, "object_key"), false);
  if (!object) return nullptr;
  const int directions = std::max(data->getDirectionCount(), 1);
  object->setDirection(std::clamp(Value::integer(entry, names.direction), 0, directions - 1));
  object->setIsInstalled(Value::integer(entry, "object_installed", 1) > 0);
  area->placeFixedObject(object, tile, false);
  return object;
}

void readFood(FixedObjectKeepTable* table, const Json::Value& entry, int tips) {
  const int food = Value::integer(entry, "goods_no");
  if (food < 1 || !DataManager::Instance().getGrowObjData(food)) return;
  table->addFood(food, Value::integer(entry, "goods_count"));
  table->setFoodSell(Value::integer(entry, "sales_volume"), tips);
}

void readGrowth(FixedObject* object, const Json::Value& entry) {
  FixedObject::Growth growth{.state = Value::integer(entry, "object_state"),
                             .start = Value::number(entry, "grow_start_time"),
                             .end = Value::number(entry, "grow_end_time"),
                             .careState = Value::integer(entry, "care_state"),
                             .careUserId = Value::text(entry, "care_user_id"),
                             .careUserNickname = Value::text(entry, "care_nickname"),
                             .careStart = Value::number(entry, "care_start_time")};
  const Game* game = Game::getInstance();
  if (game->isVisiting() && BuddyUser::Instance().getUserType() == UserType::Promotion) growth.careState = 0;
  usePhotoOf(growth.careUserId);
  object->setGrow(growth);
  if (game->isVisiting() || growth.state != FixedObject::kRunning) return;
  LocalPushManager& push = LocalPushManager::Instance();
  const std::string& name = object->getData().getName();
  if (object->getProcessType() == FixedObject::kCook) {
    push.setCookComplete(object->getObjectKey(), growth.end, name);
  } else {
    push.setGrowComplete(object->getObjectKey(), growth.end, name);
  }
}

void readKind(FixedObject* object, const Json::Value& entry, int64_t rewardSeconds) {
  switch (object->getProcessType()) {
    case FixedObject::kGrow:
    case FixedObject::kCook:
      return readGrowth(object, entry);
    case FixedObject::kTouchReward: {
      auto* rewarding = static_cast<FixedObjectNormal*>(object);
      if (Game::getInstance()->isVisiting()) return rewarding->setTouchRewardEnabled(false);
      const int64_t waitBegan = Value::number(entry, "bonus_time");
      return rewarding->resetTouchReward(
          static_cast<float>(waitBegan > 0 ? MyUtil::gettimeofdaysec() - waitBegan : rewardSeconds));
    }
    case FixedObject::kMessageBoard:
      return static_cast<FixedObjectMsg*>(object)->setStrMsg(Value::text(entry, "object_text"));
    case FixedObject::kKeepTable:
      return readFood(static_cast<FixedObjectKeepTable*>(object), entry,
                      std::min(Value::integer(entry, "sales_volume"), Value::integer(entry, "tip_count")));
    default:
      return;
  }
}

void prepareSheets(const Json::Value& answer) {
  std::set<std::string> sheets;
  for (const ObjectList& list : kLists) {
    for (const Json::Value& entry : Value::member(answer, list.name)) {
      const FixedObjData* data = DataManager::Instance().getFixedObjData(Value::integer(entry, "object_no"));
      if (data) sheets.insert(data->getTextureFilePath());
    }
  }
  for (const std::string& sheet : sheets)
    SpriteFrameCache::instance().prepare(DownFileUtils::Instance().getFluidFullPath(sheet));
}

}  // namespace

void readPlacedObjects(const Json::Value& answer, int64_t rewardSeconds,
                       const std::function<void(int)>& progress) {
  prepareSheets(answer);
  for (const ObjectList& list : kLists) {
    forEachEntry(answer, list.name, [&](const Json::Value& entry) {
      FixedObject* object = placeListed(list.area, entry, kLoginNames);
      if (object) readKind(object, entry, rewardSeconds);
    });
    progress(list.progress);
  }
}

void placeFromInventory(const Area& area, const Json::Value& results) {
  forEachEntry(results, "object_list", [&](const Json::Value& entry) {
    const FixedObject* object = placeListed(area.getType(), entry, kInstallNames);
    if (object) ObjectInven::Instance().add(object->getNo(), -1);
  });
}

void patchKeepTables(const Json::Value& answer) {
  Area* store = Game::getInstance()->getArea(Area::kStore);
  forEachEntry(answer, "store_o_list", [&](const Json::Value& entry) {
    const int no = Value::integer(entry, "object_no");
    // Searches by key first: a table that the player is moving is not at the place that the answer names.
    FixedObject* object =
        store->findFixedObjectContainsObjectKeyWithNo(Value::integer(entry, "object_key"), no);
    if (!object) {
      object = store->findFieldFixedObjectAtTileByNo(Value::integer(entry, "pos_x"),
                                                     Value::integer(entry, "pos_y"), no);
    }
    auto* table = dynamic_cast<FixedObjectKeepTable*>(object);
    if (!table || !isKeepTable(table->getData().getType())) return;
    const int left = Value::integer(entry, "goods_count"), tips = Value::integer(entry, "tip_count"),
              sold = table->getSellFoodNum(), unreported = sold - Value::integer(entry, "sales_volume");
    // Keeps the latest sales, which the server does not know yet (requests::saveSales). Only these can still
    // bring tips.
    if (table->getFoodNo() == Value::integer(entry, "goods_no") && unreported >= 0 &&
        left == table->getFoodNum() + unreported)
      return table->setFoodSell(sold, std::clamp(table->getSellFoodTipNum(), tips, tips + unreported));
    table->removeFood();
    table->setFoodSell(0, 0);
    readFood(table, entry, tips);
  });
}

std::map<std::string, Json::Value> placeFields(const FixedObject& object) {
  return {{"area_type", object.getData().getAreaType()},
          {"x", static_cast<int>(object.getTileCoordinate().x)},
          {"y", static_cast<int>(object.getTileCoordinate().y)},
          {"object_state", object.getState()},
          {"object_direction", object.getDirection()}};
}

void updatePopularity(const FixedObject& object, const Json::Value& results) {
  if (object.getData().getAreaType() == Area::kStore) {
    LoginUser::Instance().setPopular(Value::integer(results, "max_popular"),
                                     Value::integer(results, "customer_time"));
  }
  object.getArea()->updateAreaInfo();
}

void usePhotoOf(const std::string& userId) {
  constexpr size_t kShortest = 4;  // a shorter id, such as "0", stands for nobody
  if (userId.size() >= kShortest) PhotoDB::Instance().addUse(userId);
}

void putIntoInventory(const FixedObject& object) {
  LocalPushManager::Instance().unset(object.getObjectKey());
  ObjectInven::Instance().add(object.getNo(), 1);
}
