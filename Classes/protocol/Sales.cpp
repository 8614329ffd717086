// Requests about sales of food and materials.
#include "core/Contract.h"
#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "popup/TextPopups.h"
#include "protocol/Drops.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/ObjectAction.h"
#include "protocol/ObjectActions.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "scene/Windows.h"
#include "ui/IconFactory.h"
#include "world/AreaStore.h"
#include "world/FixedObjectKeepTable.h"

// Collects the income of a buffet. What guests buy there before the answer comes is counted separately.
void actions::settleSales(FixedObjectKeepTable* table) {
  const int food = table->getFoodNo(), sold = table->getSellFoodNum(), tips = table->getSellFoodTipNum();
  ObjectAction action{.endpoint = "sales_settlement.php",
                      .fields = {{"food_id", food}, {"food_count", sold}, {"tip_count", tips}}};
  action.now = [=] {
    table->setSendFoodSell(sold, tips);
    table->setFoodSell(0, 0);
  };
  action.undo = [=] {
    if (table->getFoodNo() == food) table->addFoodSell(sold, tips);
    table->setSendFoodSell(0, 0);
  };
  action.done = [=](const Json::Value& answer) {
    table->setSendFoodSell(0, 0);
    if (table->getFoodNum() < 1) table->removeFood();
    const int64_t gold = Value::number(answer, "add_gold");
    addGold(gold);
    dropCoins(*table);
    SoundManager::Instance().playSound(SoundManager::kFoodHarvest, false);
    storeCounts(answer);
  };
  action.refused = [](int result) {
    offerRefresh(result);
    Game* game = Game::getInstance();
    game->addChild(NetResultFailPopup::create(game, game, result));
  };
  send(table, action);
}

void actions::sellFood(FixedObjectKeepTable* table) {
  if (table->getFoodNum() < 1) return;
  const Ptr<FixedObjectKeepTable> held = table;
  auto fields = objectFields(*table);
  fields["goods_count"] = table->getFoodNum();
  fields["tip_count"] = table->getSellFoodTipNum();
  const GameRequest request{.endpoint = "sell_food.php", .fields = fields, .busy = Busy::PlatformWheel};
  GameRequest::send(request, [held](int result, const Json::Value& answer) {
    if (result != Result::Ok) return offerRefresh(result);
    if (Value::integer(answer, "food_id") != held->getFoodNo()) assertLine("other food was sold");
    held->startParticle(ParticleFactory::kCouponsSpent);
    SoundManager::Instance().playSound(SoundManager::kMaterialHarvest, false);
    addCoupons(-Value::number(answer, "sell_cost_coupon"));
    addGold(Value::number(answer, "sell_gold") + Value::number(answer, "tip_gold"));
    held->setFoodSell(0, 0);
    held->setSendFoodSell(0, 0);
    held->removeFood();
    storeCounts(answer, false);
  });
}

// Sends all that each table has sold since the player last took its income, not only what was sold since the
// last request. So a lost or repeated request does no harm.
void requests::saveSales() {
  Json::Value tables(Json::arrayValue);
  for (FixedObject* object : Game::getInstance()->getStore()->findFixedObjectsByType(ObjectKind::KeepTable)) {
    const auto* table = dynamic_cast<FixedObjectKeepTable*>(object);
    if (!table) continue;
    Json::Value entry;
    entry["object_key"] = table->getObjectKey();
    entry["food_count"] = table->getFoodNum();
    entry["sales_volume"] = table->getSellFoodNum();
    entry["tip_count"] = table->getSellFoodTipNum();
    tables.append(entry);
  }
  const GameRequest request{.endpoint = "sell_save.php",
                            .fields = {{"food_list", tables}},
                            .isChange = false,
                            .patience = kForAMoment};
  GameRequest::send(request, [](int, const Json::Value&) {});
}

void requests::sellMaterial(int materialNo, int count) {
  const GameRequest request{.endpoint = "sell_material.php",
                            .fields = {{"material_id", materialNo}, {"sell_count", count}},
                            .busy = Busy::PlatformWheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result != Result::Ok) return offerRefresh(result);
    addMaterial(Value::integer(answer, "material_id"), -Value::integer(answer, "sell_count"));
    addGold(Value::number(answer, "sell_gold"));
    Game* game = Game::getInstance();
    game->windows().remove(Windows::kMaterialSale);
    storeCounts(answer, false);
    const bool hasReward =
        Value::integer(answer, "mission_count") > 0 || Value::integer(answer, "eventmission_count") > 0;
    if (!hasReward) game->startMaterialInvenMenu();  // otherwise the reward's window opens
  });
}
