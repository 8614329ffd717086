// Harvests one plot or all plots, and lets a plot ripen at once for coupons.
#include "app/AdBrixController.h"
#include "app/LocalPushManager.h"
#include "core/Contract.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "platform/PlatformCalls.h"
#include "protocol/AnswerList.h"
#include "protocol/Drops.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/ObjectAction.h"
#include "protocol/ObjectActions.h"
#include "protocol/PlayerLists.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "world/AreaFarm.h"
#include "world/FixedObjectGrow.h"

namespace {

constexpr int kStorageFull = 401;  // number of a popup

void playHarvestSound() { SoundManager::Instance().playSound(SoundManager::kMaterialHarvest, false); }

void takeHarvest(FixedObjectGrow* plot, const Json::Value& results) {
  const int count = Value::integer(results, "material_count");
  addMaterial(Value::integer(results, "material_id"), count);
  plot->startParticle(count < plot->getData().getMaterialOutput() ? ParticleFactory::kPartHarvest
                                                                  : ParticleFactory::kHarvest);
  const int64_t end = Value::number(results, "end_time");
  plot->resetGrow();
  plot->startGrow(Value::number(results, "start_time"), end);
  LocalPushManager::Instance().setGrowComplete(plot->getObjectKey(), end, plot->getData().getName());
}

void harvestListed(const Json::Value& answer) {
  constexpr float kBetweenDrops = 0.1f;
  float delay = 0;
  bool harvested = false;
  forEachEntry(answer, "batch_list", [&](const Json::Value& entry) {
    harvested = true;
    const Json::Value& results = Value::member(entry, "results");
    auto* plot =
        dynamic_cast<FixedObjectGrow*>(Game::getInstance()->getFarm()->findFixedObjectContainsObjectKeyWithNo(
            Value::integer(results, "object_key"), Value::integer(results, "object_no")));
    if (!plot) return;
    if (plot->getCareState() == FixedObject::kCareRequested) actions::acceptCare(plot);
    takeHarvest(plot, results);
    const int xp = Value::integer(results, "reward_xp");
    if (dropXp(*plot, xp, Value::member(entry, "pickup"), delay)) delay += kBetweenDrops;
  });
  if (harvested) playHarvestSound();
}

void setBatchHarvests(const Json::Value& answer) {
  LoginUser::Instance().setBatchHarvestCount(Value::integer(answer, "rest_count"));
  Game::getInstance()->getFarm()->updateAreaInfo();
}

void celebrateRefill() {
  for (FixedObject* building :
       Game::getInstance()->getCurrentArea()->findFixedObjectsByNo(ObjectNo::HarvestHouse)) {
    building->startParticle(ParticleFactory::kCouponsSpent);
  }
  playHarvestSound();
}

}  // namespace

void actions::harvest(FixedObjectGrow* plot) {
  ObjectAction action{.endpoint = "harvest_material.php",
                      .fields = {{"care_state", plot->getCareState()}},
                      .refusalPopups = {{5, kStorageFull}}};
  action.done = [=](const Json::Value& answer) {
    takeHarvest(plot, Value::member(answer, "results"));
    playHarvestSound();
    dropRewardXp(*plot, answer);
  };
  send(plot, action);
}

void actions::growInstantly(FixedObjectGrow* plot) {
  if (plot->getState() != FixedObject::kRunning) return;
  const int price = plot->getInstantlyCompleteCoupon();
  ObjectAction action{
      .endpoint = "instantly_growth.php", .fields = {{"coupon", price}}, .refused = saysNothing};
  action.now = [=] { addCoupons(-price); };
  action.undo = [=] { addCoupons(price); };
  action.done = [=](const Json::Value& answer) {
    plot->startParticle(ParticleFactory::kCouponsSpent);
    playHarvestSound();
    plot->finishGrowForced();
    correctCoupons(price, answer);
    LocalPushManager::Instance().unset(plot->getObjectKey());
    storeCounts(answer);
    AdBrixController::immediateCommitRetention(Area::kFarm);
  };
  send(plot, action);
}

void requests::batchHarvest(const std::function<void()>& harvested) {
  const GameRequest request{.endpoint = "batch_harvest.php", .busy = Busy::PlatformWheel};
  GameRequest::send(request, [harvested](int result, const Json::Value& answer) {
    constexpr int kNoRoom = 2;
    if (result == kNoRoom) return showToastPLT(popupText(kStorageFull));
    if (result != Result::Ok) return offerRefresh(result);
    harvested();
    setBatchHarvests(answer);
    harvestListed(answer);
    storeCounts(answer);
    // What didn't fit stays on its fields.
    if (LoginUser::Instance().getMaterialNumAll() >= Game::getInstance()->getFarm()->getStorageVolume())
      showToastPLT(popupText(kStorageFull));
  });
}

void requests::batchCharge() {
  const GameRequest request{.endpoint = "batch_charge.php", .busy = Busy::PlatformWheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result != Result::Ok) return;
    AdBrixController::harvestRetention();
    addCoupons(-Value::number(answer, "coupon"));
    setBatchHarvests(answer);
    celebrateRefill();
  });
}

void requests::batchChargeHelp() {
  const GameRequest request{.endpoint = "batch_charge_help.php", .busy = Busy::PlatformWheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    constexpr int kItemsLacking = 4;
    if (result == kItemsLacking) {
      NotifyManager::Instance().add(ItemLackNotify{});
      return Game::getInstance()->checkNotify();
    }
    if (result != Result::Ok) return;
    readItems(answer);
    setBatchHarvests(answer);
    celebrateRefill();
  });
}
