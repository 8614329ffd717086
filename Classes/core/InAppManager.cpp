#include "core/InAppManager.h"

#include "core/GameCenterAdaptor.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "platform/PlatformCalls.h"

namespace {
constexpr int kGrown = 0, kCooked = 1;
}  // namespace

InAppManager& InAppManager::Instance() {
  static InAppManager manager;
  return manager;
}

void InAppManager::requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price,
                                   bool gift) {
  caller_ = caller;
  delegate_ = delegate;
  if (caller && !isPublisherEdition()) caller->ctrBtn(false);
  InAppAdaptor::RequestPurchase(productNo, price, gift);
}

// In the publisher's edition purchases leave the shop as it is.
void InAppManager::enableCaller() {
  if (caller_ && !isPublisherEdition()) caller_->ctrBtn(true);
}

void InAppManager::completePurchaseFromMarket(const std::string& itemNo, const std::string& productId,
                                              const std::string& phone, const std::string& orderId,
                                              const std::string& data, const std::string& signature) {
  enableCaller();
  if (delegate_) return delegate_->onCompletePurchase(itemNo, productId, phone, orderId, data, signature);
  waiting_.push_back({itemNo, productId, phone, orderId, data, signature});
}

void InAppManager::deliverWaiting(InAppDelegate* game) {
  for (const auto& [itemNo, productId, phone, orderId, data, signature] : std::exchange(waiting_, {})) {
    game->onCompletePurchase(itemNo, productId, phone, orderId, data, signature);
  }
}

void InAppManager::failPurchaseFromMarket() { enableCaller(); }

void InAppAdaptor::RequestPurchase(int productNo, int price, bool gift) {
  purchasePLT(productNo, price, gift);
}
void InAppAdaptor::RequestConsume(const std::string& orderId) { consumeFromInvenPLT(orderId); }
void InAppAdaptor::RequestCompletePurchase(const PurchaseInfo& purchase) { RequestConsume(purchase.orderId); }

std::vector<PurchaseInfo> InAppAdaptor::GetUncompletePurchaseList() {
  std::vector<PurchaseInfo> purchases;
  Json::Value answer;
  Value::parse(getUncompletePurchaseListPLT(), answer);
  const Json::Value& list = Value::member(answer, "list");
  for (size_t i = 0; list.isArray() && i < list.size(); ++i) {
    const Json::Value& row = Value::element(list, i);
    purchases.push_back({Value::integer(row, "item_no"), Value::text(row, "phone"),
                         Value::text(row, "order_id"), Value::text(row, "pid"), Value::text(row, "data"),
                         Value::text(row, "sigature")});
  }
  return purchases;
}

LocalPushManager& LocalPushManager::Instance() {
  static LocalPushManager manager;
  return manager;
}

void LocalPushManager::set(int objectKey, int kind, int64_t time, int textNo, const std::string& name) {
  const TextData* text = DataManager::Instance().getTextData(textNo);
  if (text) GameCenterAdaptor::SetLocalPush(objectKey, kind, time, fillText(text->getText(), {name}));
}
void LocalPushManager::setGrowComplete(int objectKey, int64_t time, const std::string& name) {
  set(objectKey, kGrown, time, 1000, name);
}
void LocalPushManager::setCookComplete(int objectKey, int64_t time, const std::string& name) {
  set(objectKey, kCooked, time, 1001, name);
}
void LocalPushManager::unset(int objectKey) { GameCenterAdaptor::UnsetLocalPush(objectKey); }

void AdBrixController::agreeTryTime() { traceUserFirstTimePLT("agree_try"); }
void AdBrixController::agreeCompleteTime() { traceUserFirstTimePLT("agree_complete"); }
void AdBrixController::levelTime(int level) { traceUserFirstTimePLT(fmtStr("level_time_%d", level)); }
void AdBrixController::buy(int productNo) { traceUserBuyPLT(fmtStr("buy_charge_%d", productNo)); }
void AdBrixController::giftBuy(int productNo) { traceUserBuyPLT(fmtStr("gift_charge_%d", productNo)); }
void AdBrixController::immediateCommitRetention(int place) {
  traceUserRetentionPLT(place == 1 ? "market_immediate_commit" : place == 0 ? "farm_immediate_commit" : "");
}
void AdBrixController::retention(int kind, int number, int, int currency) {
  constexpr const char* kWords[][2] = {
      {"", ""}, {"", ""}, {"extend", "extend"}, {"item", "item"}, {"build", "fixed"}};
  const auto& words = kWords[kind >= 2 && kind <= 4 ? kind : 0];
  traceUserRetentionPLT(fmtStr("%s_%s_%d_%s", words[0], words[1], number, currency >= 1 ? "egg" : "gold"));
}
void AdBrixController::bingoRetention() { traceUserRetentionPLT("bingo_fishing"); }
void AdBrixController::gachaRetention(int n) { traceUserRetentionPLT(fmtStr("gacha_%d", n)); }
void AdBrixController::missionRetention() { traceUserRetentionPLT("mission_instantly"); }
void AdBrixController::harvestRetention() { traceUserRetentionPLT("batch_harvest"); }
