#include "protocol/Drops.h"

#include "engine/base/Value.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "world/Area.h"
#include "world/DropObject.h"

namespace {

constexpr int kDummies = 2, kCoins = 3;

void drop(const FixedObject& object, DropObject::Type type, int value, const Json::Value& answer,
          float delay = 0) {
  Area* area = object.getArea();
  DropObject* drop = DropObject::create(Game::getInstance(), area, type, value, answer);
  if (!drop) return;
  area->insertDropObject(drop, object.getPosition(), delay);
}

}  // namespace

void dropRewardXp(const FixedObject& object, const Json::Value& answer) {
  const Json::Value& results = Value::member(answer, "results");
  const int xp = Value::integer(results, "reward_xp");
  if (!dropXpInThree(object, xp, Value::member(answer, "pickup"))) storeCounts(results);
}
bool dropXpInThree(const FixedObject& object, int xp, const Json::Value& pickup) {
  if (!dropXp(object, xp, pickup)) return false;
  for (int i = 0; i < kDummies; ++i) drop(object, DropObject::kXp, xp, {}, 0);
  return true;
}
bool dropXp(const FixedObject& object, int xp, const Json::Value& pickup, float delay) {
  if (xp < 1) return false;
  drop(object, DropObject::kXp, xp, pickup, delay);
  return true;
}
void dropItem(const FixedObject& object, int itemNo, const Json::Value& pickup) {
  drop(object, DropObject::kItem, itemNo, pickup, 0);
}
void dropCoins(const FixedObject& object) {
  for (int i = 0; i < kCoins; ++i) drop(object, DropObject::kGold, 0, {}, 0);
}
