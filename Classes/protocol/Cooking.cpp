// Cooking, and the gold that some decorations give when they are touched.
#include "app/AdBrixController.h"
#include "app/LocalPushManager.h"
#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "protocol/Drops.h"
#include "protocol/ObjectAction.h"
#include "protocol/ObjectActions.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "world/AreaStore.h"
#include "world/Crew.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectNormal.h"
#include "world/Street.h"

namespace {

constexpr int kNoKeepTable = 602, kOtherFood = 603;  // numbers of popups

void addMaterials(const FixedObjectCook& stove, int times) {
  User& player = LoginUser::Instance();
  for (int i = 0; i < 4; ++i) {
    player.setMaterialNum(i, player.getMaterialNum(i) + times * stove.getMaterialNeed(i));
  }
}

void sendDeliveryOff() {
  const ParkingSpot* spot = Game::getInstance()->getStore()->getParkingSpot();
  if (DeliveryObject* car = spot ? spot->getCar() : nullptr) car->deliver();
}

}  // namespace

void actions::startCook(FixedObjectCook* stove) {
  ObjectAction action{.endpoint = "start_cook.php"};
  action.now = [=] { addMaterials(*stove, -1); };
  action.undo = [=] { addMaterials(*stove, 1); };
  action.done = [=](const Json::Value& answer) {
    const int64_t end = Value::number(answer, "end_time");
    stove->startCook(Value::number(answer, "start_time"), end);
    LocalPushManager::Instance().setCookComplete(stove->getObjectKey(), end, stove->getData().getName());
    storeCounts(answer);
  };
  send(stove, action);
}

void actions::cookInstantly(FixedObjectCook* stove) {
  if (stove->getState() != FixedObject::kRunning) return;
  const int price = stove->getInstantlyCompleteCoupon();
  ObjectAction action{.endpoint = "instantly_cook.php", .fields = {{"coupon", price}}};
  action.now = [=] { addCoupons(-price); };
  action.undo = [=] { addCoupons(price); };
  action.done = [=](const Json::Value& answer) {
    stove->startParticle(ParticleFactory::kCouponsSpent);
    SoundManager::Instance().playSound(SoundManager::kMaterialHarvest, false);
    stove->finishCookForced();
    correctCoupons(price, answer);
    LocalPushManager::Instance().unset(stove->getObjectKey());
    storeCounts(answer);
    AdBrixController::immediateCommitRetention(Area::kStore);
  };
  send(stove, action);
}

void actions::harvest(FixedObjectCook* stove) {
  ObjectAction action{.endpoint = "harvest_food.php", .refusalPopups = {{5, kNoKeepTable}, {6, kOtherFood}}};
  action.done = [=](const Json::Value& answer) {
    const Json::Value& results = Value::member(answer, "results");
    stove->startParticle(ParticleFactory::kFoodHarvest);
    auto* table = dynamic_cast<FixedObjectKeepTable*>(
        Game::getInstance()->getStore()->findFixedObjectContainsObjectKeyWithNo(
            Value::integer(results, "stand_key"), Value::integer(results, "stand_id")));
    if (table) {
      table->addFood(Value::integer(results, "food_id"), Value::integer(results, "food_count"));
    } else {
      assertLine("the keep table has gone");
    }
    SoundManager::Instance().playSound(SoundManager::kFoodHarvest, false);
    stove->resetCook();
    const int item = Value::integer(results, "reward_item", -1);
    const int xp = Value::integer(results, "reward_xp");
    const bool hasXp = dropXpInThree(*stove, xp, Value::member(answer, "pickup_xp"));
    if (item >= 0) dropItem(*stove, item, Value::member(answer, "pickup_item"));
    if (!hasXp && item < 0) storeCounts(results);
  };
  send(stove, action);
}

void actions::harvestTouchReward(FixedObjectNormal* object) {
  ObjectAction action{.endpoint = "action_save.php"};
  action.now = [=] { object->setState(FixedObject::kDone); };
  action.undo = [=] { object->setState(FixedObject::kRunning); };
  action.done = [=](const Json::Value& answer) {
    addGold(Value::number(answer, "action_reward"));
    dropCoins(*object);
    if (object->getNo() == ObjectNo::DeliveryStand) sendDeliveryOff();
    object->resetTouchReward();
    storeCounts(answer, false);
  };
  send(object, action);
}
