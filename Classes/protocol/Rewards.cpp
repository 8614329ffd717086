#include "protocol/Rewards.h"

#include <algorithm>
#include <utility>

#include "core/Contract.h"
#include "data/DataManager.h"
#include "data/MissionManager.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "scene/Game.h"

void creditLevel(const Json::Value& answer) {
  User& player = LoginUser::Instance();
  const int level = Value::integer(answer, "level");
  const int64_t xp = Value::number(answer, "xp");
  const bool isOutdated = std::pair(level, xp) < std::pair(player.getLevel(), player.getXP());
  if (!isOutdated) {
    player.setLevel(level);
    player.setXp(xp);
    player.setPopular(Value::integer(answer, "max_popular"), Value::integer(answer, "customer_time"));
  }
  if (Value::integer(answer, "level_up") < 1) return;
  const int64_t gold = Value::number(answer, "level_up_gold"),
                coupon = Value::number(answer, "level_up_coupon");
  addGold(gold);
  addCoupons(coupon);
  NotifyManager::Instance().add(LevelupNotify{level, gold, coupon});
}

void openMissions(const Json::Value& answer) {
  const Json::Value& numbers = Value::member(answer, "mission_list");
  if (!numbers.isArray()) return;
  for (const Json::Value& no : numbers) {
    MissionManager::Instance().addMission(Mission::create(Value::integer(no)));
  }
}

void storeCounts(const Json::Value& answer, bool hasAwards) {
  Game* game = Game::getInstance();
  if (!game) return;
  game->setNotifyRequest(
      Value::integer(answer, "mission_count"), hasAwards ? Value::integer(answer, "award_count") : 0,
      Value::integer(answer, "dailymission_count"), Value::integer(answer, "eventmission_count"));
  game->checkNotify();
}

void addGold(int64_t gold) { LoginUser::Instance().addCost(CostType::Gold, gold); }
void addCoupons(int64_t coupons) { LoginUser::Instance().addCost(CostType::Coupons, coupons); }
void correctCoupons(int taken, const Json::Value& answer) {
  addCoupons(taken - Value::number(answer, "coupon", taken));
}
void addMaterial(int materialNo, int count) {
  const GrowObjData* material = DataManager::Instance().getGrowObjData(materialNo);
  if (!material) return;
  User& player = LoginUser::Instance();
  player.setMaterialNum(material->getType(), std::max(0, player.getMaterialNum(material->getType()) + count));
}

std::string popupText(int no) {
  const PopupData* popup = DataManager::Instance().getPopupData(no);
  return popup ? popup->getText() : "";
}
