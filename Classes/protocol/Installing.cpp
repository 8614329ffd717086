// Places objects that are bought or come from the inventory, and covers whole floors and walls.
#include "app/AdBrixController.h"
#include "app/LocalPushManager.h"
#include "core/Contract.h"
#include "data/DataManager.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "protocol/AnswerList.h"
#include "protocol/Drops.h"
#include "protocol/GameRequest.h"
#include "protocol/ObjectAction.h"
#include "protocol/ObjectActions.h"
#include "protocol/PlacedObjects.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "scene/Placing.h"
#include "world/Area.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectMsg.h"
#include "world/FixedObjectNormal.h"

namespace {

constexpr int kObjectBought = 4;  // a kind of analytics event

// Takes the price from the player, or a stored object from the inventory. With `times` -1, gives it back.
void pay(const FixedObject& object, int times) {
  if (object.getIsFromStorage()) return ObjectInven::Instance().add(object.getNo(), -times);
  const FixedObjData& data = object.getData();
  LoginUser::Instance().addCost(data.getCostType(), int64_t{-times} * data.getCost());
}

void startWork(FixedObject* object, const Json::Value& results) {
  object->setObjectKey(Value::integer(results, "object_key"));
  if (object->getObjectKey() < 1) offerRefresh(0);
  const int64_t end = Value::number(results, "end_time");
  if (auto* plot = dynamic_cast<FixedObjectGrow*>(object); plot && end > 0) {
    plot->startGrow(Value::number(results, "start_time"), end);
    LocalPushManager::Instance().setGrowComplete(object->getObjectKey(), end, object->getData().getName());
  }
  if (auto* board = dynamic_cast<FixedObjectMsg*>(object)) {
    board->setStrMsg(Value::text(results, "object_text"));
  }
  if (object->getProcessType() == FixedObject::kTouchReward) {
    static_cast<FixedObjectNormal*>(object)->setTouchRewardEnabled(true);
  }
  updatePopularity(*object, results);
}

void addItems(const FixedObjData& data, int times) {
  for (int i = 0; i < data.getReqItemCount(); ++i) {
    ItemInven::Instance().add(data.reqItemNo[i], times * data.reqItemNum[i]);
  }
}

}  // namespace

void actions::install(FixedObject* object, FixedObject* under) {
  if (under && under->getRequest().isPending()) return;
  const bool isStored = object->getIsFromStorage();
  const Ptr<FixedObject> replaced = under;
  Area* area = object->getArea();
  auto fields = placeFields(*object);
  if (under) {
    fields["put_object_no"] = under->getNo();
    fields["put_object_key"] = under->getObjectKey();
  }
  const char* const endpoints[2][2] = {{"object_install.php", "object_install_change.php"},
                                       {"get_inven.php", "get_inven_change.php"}};
  ObjectAction action{.endpoint = endpoints[isStored][under != nullptr],
                      .fields = fields,
                      .refused = isStored && !under ? offerRefresh : saysNothing};
  action.now = [=] {
    if (replaced) area->unplaceFixedObject(replaced, true);
    area->placeInsertedFixedObject();
    pay(*object, 1);
  };
  action.undo = [=] {
    area->unplaceFixedObject(object, true);
    pay(*object, -1);
    if (replaced) area->placeFixedObject(replaced, replaced->getTileCoordinate(), true);
  };
  action.done = [=](const Json::Value& answer) {
    const Json::Value& results = isStored ? answer : Value::member(answer, "results");
    if (replaced) putIntoInventory(*replaced);
    startWork(object, results);
    // A bought restaurant opens later, with the notice that its mission is complete.
    if (object->getNo() == ObjectNo::Restaurant && isStored) Game::getInstance()->setIsStore(true);
    if (isStored) return storeCounts(results);
    LoginUser::Instance().setPopular(Value::integer(results, "max_popular"),
                                     Value::integer(results, "customer_time"));
    if (!replaced) {
      AdBrixController::retention(kObjectBought, object->getNo(), Value::integer(results, "gold"),
                                  Value::integer(results, "coupon"));
    }
    dropRewardXp(*object, answer);
  };
  send(object, action);
}

void actions::completeInstall(FixedObject* object) {
  const FixedObjData& data = object->getData();
  ObjectAction action{
      .endpoint = "complete_install.php",
      .fields = {{"object_state", object->getState()}, {"object_direction", object->getDirection()}},
      .refused = saysNothing};
  action.now = [&data] { addItems(data, -1); };
  action.undo = [&data] { addItems(data, 1); };
  action.done = [=](const Json::Value& answer) {
    object->setIsInstalled(true);
    object->getArea()->updateAreaInfo();
    dropRewardXp(*object, answer);
  };
  send(object, action);
}

void actions::installAll(FixedObject* object) {
  const Ptr<FixedObject> held = object;
  held->setCtrEnabled(false);
  const GameRequest request{.endpoint = "object_all_install.php",
                            .fields = {{"object_no", object->getNo()}},
                            .busy = Busy::WheelOver,
                            .ended = [held] { held->setCtrEnabled(true); }};
  GameRequest::send(request, [held](int result, const Json::Value& answer) {
    Game* game = Game::getInstance();
    const Json::Value& results = Value::member(answer, "results");
    if (result != Result::Ok || !Value::member(results, "object_list").isArray()) {
      return game->showRefreshButton();
    }
    const Json::Value& pickup = Value::member(answer, "pickup");
    User& player = LoginUser::Instance();
    addGold(-Value::number(results, "gold"));
    addCoupons(-Value::number(results, "coupon"));
    creditLevel(pickup);

    Area* area = held->getArea();
    area->storeFixedObjectByType(held->getData().getType(), true);
    placeFromInventory(*area, results);
    ObjectInven::Instance().set(held->getNo(), Value::integer(results, "inven_count"));
    player.setPopular(Value::integer(results, "max_popular"), Value::integer(results, "customer_time"));
    area->refreshAStarMapAll();
    area->updateAreaInfo();
    placing::end(*game);  // there is no place left for another one

    openMissions(pickup);
    Json::Value counts;
    for (const char* name : {"mission_count", "award_count"}) counts[name] = Value::member(results, name);
    for (const char* name : {"dailymission_count", "eventmission_count"}) {
      counts[name] = Value::member(answer, name);
    }
    storeCounts(counts);
  });
}
