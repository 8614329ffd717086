#include "core/InAppManager.h"

#include "engine/base/Value.h"
#include "engine/scene/Director.h"
#include "platform/PlatformCalls.h"

namespace {
constexpr const char* kWait = "store";  // of the running scene
constexpr float kPatience = 30;         // with a store that never answers; what it sells later still arrives
}  // namespace

InAppManager& InAppManager::Instance() {
  static InAppManager manager;
  return manager;
}

void InAppManager::requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price,
                                   bool gift) {
  caller_ = caller;
  delegate_ = delegate;
  if (caller && !isPublisherEdition()) {
    caller->ctrBtn(false);
    const auto goOn = [this](float) { enableCaller(); };
    if (Scene* scene = Director::instance().getRunningScene()) scene->scheduleOnce(kWait, goOn, kPatience);
  }
  InAppAdaptor::RequestPurchase(productNo, price, gift);
}

// In the publisher's edition purchases leave the shop as it is.
void InAppManager::enableCaller() {
  if (Scene* scene = Director::instance().getRunningScene()) scene->unschedule(kWait);
  if (caller_ && !isPublisherEdition()) caller_->ctrBtn(true);
}

void InAppManager::completePurchaseFromMarket(const PurchaseInfo& purchase) {
  enableCaller();
  if (delegate_) return delegate_->onCompletePurchase(purchase);
  waiting_.push_back(purchase);
}

void InAppManager::deliverWaiting(InAppDelegate* game) {
  for (const PurchaseInfo& purchase : std::exchange(waiting_, {})) game->onCompletePurchase(purchase);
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
