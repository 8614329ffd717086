#include "app/InAppManager.h"

#include <algorithm>

#include "data/User.h"
#include "engine/base/Value.h"
#include "engine/scene/Director.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"

namespace {
constexpr const char* kWait = "store";
// After so many seconds the player can use the shop again, even if the store has not answered.
constexpr float kPatience = 30;

// Keeps in the settings who pays for a purchase, and which buddy a gift is for. The store knows neither, and
// its answer may come after the visit to the buddy, after a restart, or when another account plays. A note is
// found by its order id. A new note has none yet, and is found by the product's number.
class PurchaseNotes {
 public:
  PurchaseNotes() {
    Value::parse(SettingsStore::instance().getText(kKey), notes_);
    if (!notes_.isArray()) notes_ = Json::arrayValue;
  }
  void add(int itemNo, const User* buddy) {
    Json::Value note;
    note["item"] = itemNo;
    note["payer"] = LoginUser::Instance().getID();
    note["account"] = account();
    note["buddy"] = buddy ? buddy->getID() : "";
    note["name"] = buddy ? buddy->getNickname() : "";
    notes_.append(note);
    save();
  }
  void fill(PurchaseInfo& purchase) {
    int found = find(purchase.orderId);
    if (found == kNone) found = find("", purchase.itemNo);
    if (found == kNone) return;
    Json::Value& note = notes_[found];
    purchase.payerId = isOurs(note) ? SocialService::Instance().GameID() : Value::text(note, "payer");
    purchase.buddyId = Value::text(note, "buddy");
    purchase.buddyName = Value::text(note, "name");
    note["order"] = purchase.orderId;
    save();
  }
  void leaveToNextPlayer() {
    for (Json::Value& note : notes_) {
      if (isOurs(note)) note["payer"] = note["account"] = "";
    }
    save();
  }
  void end(const std::string& orderId, int itemNo = 0) {
    const int found = find(orderId, itemNo);
    if (found == kNone) return;
    notes_.removeIndex(found, nullptr);
    save();
  }

 private:
  static constexpr const char* kKey = "purchase_notes";
  static constexpr int kNone = -1;
  static const std::string& account() { return GCGameCenterInfo::Instance().GetClientAccountID(); }
  // Compares the account too, since the player's id changes when the account moves to another server.
  static bool isOurs(const Json::Value& note) {
    return Value::text(note, "account") == account() ||
           Value::text(note, "payer") == SocialService::Instance().GameID();
  }
  int find(const std::string& orderId, int itemNo = 0) const {
    for (int i = static_cast<int>(notes_.size()) - 1; i >= 0; --i) {
      if (Value::text(notes_[i], "order") != orderId) continue;
      if (!orderId.empty() || Value::integer(notes_[i], "item") == itemNo) return i;
    }
    return kNone;
  }
  void save() const {
    SettingsStore::instance().setText(kKey, Value::write(notes_));
    SettingsStore::instance().flush();
  }
  Json::Value notes_;
};

// The publisher's store has no list of unfinished purchases. So the game keeps one in the settings, in the
// format in which getUncompletePurchaseListPLT returns the lists of other stores.
class PublisherSales {
 public:
  static std::string list() { return SettingsStore::instance().getText(kKey); }
  static void add(const PurchaseInfo& sold) {
    Json::Value row;
    row["item_no"] = sold.itemNo;
    row["phone"] = sold.phone;
    row["order_id"] = sold.orderId;
    row["pid"] = sold.productId;
    row["data"] = sold.data;
    row["sigature"] = sold.signature;
    replace(sold.orderId, row);
  }
  static void end(const std::string& orderId) {
    if (!list().empty()) replace(orderId, {});
  }

 private:
  static constexpr const char* kKey = "publisher_sales";
  static void replace(const std::string& orderId, const Json::Value& row) {
    Json::Value noted, sales;
    Value::parse(list(), noted);
    for (const Json::Value& other : Value::member(noted, "list")) {
      if (Value::text(other, "order_id") != orderId) sales["list"].append(other);
    }
    if (!row.isNull()) sales["list"].append(row);
    SettingsStore::instance().setText(kKey, sales.isNull() ? "" : Value::write(sales));
    SettingsStore::instance().flush();
  }
};
}  // namespace

InAppManager& InAppManager::Instance() {
  static InAppManager manager;
  return manager;
}

void InAppManager::requestPurchase(BaseDelegate* caller, InAppDelegate* delegate, int productNo, int price,
                                   bool gift) {
  caller_ = caller;
  delegate_ = delegate;
  productNo_ = productNo;
  PurchaseNotes().add(productNo, gift ? &BuddyUser::Instance() : nullptr);
  if (caller && !isPublisherEdition()) {
    caller->ctrBtn(false);
    const auto goOn = [this](float) { enableCaller(); };
    if (Scene* scene = Director::instance().getRunningScene()) scene->scheduleOnce(kWait, goOn, kPatience);
  }
  InAppAdaptor::RequestPurchase(productNo, price, gift);
}

void InAppManager::enableCaller() {
  if (Scene* scene = Director::instance().getRunningScene()) scene->unschedule(kWait);
  if (caller_ && !isPublisherEdition()) caller_->ctrBtn(true);
}

void InAppManager::completePurchaseFromMarket(const PurchaseInfo& sold) {
  PurchaseInfo purchase = sold;
  PurchaseNotes().fill(purchase);
  if (isPublisherEdition()) PublisherSales::add(sold);
  enableCaller();
  if (delegate_) return delegate_->onCompletePurchase(purchase);
  wait(purchase);
}

void InAppManager::wait(const PurchaseInfo& purchase) {
  std::erase_if(waiting_, [&](const PurchaseInfo& other) { return other.orderId == purchase.orderId; });
  waiting_.push_back(purchase);
}

std::vector<PurchaseInfo> InAppManager::takeUnfinished() {
  std::vector<PurchaseInfo> own;
  for (PurchaseInfo& purchase : InAppAdaptor::GetUncompletePurchaseList()) {
    PurchaseNotes().fill(purchase);
    const bool isOther = !purchase.payerId.empty() && purchase.payerId != SocialService::Instance().GameID();
    if (isOther || !purchase.buddyId.empty()) {
      wait(purchase);
    } else {
      own.push_back(purchase);
    }
  }
  return own;
}

void InAppManager::leaveToNextPlayer() {
  PurchaseNotes().leaveToNextPlayer();
  waiting_.clear();  // the next login reads these purchases again from the list of unfinished ones
}

void InAppManager::resumeUnfinished() {
  for (const PurchaseInfo& purchase : takeUnfinished()) wait(purchase);
}

void InAppManager::deliverWaiting(InAppDelegate* game) {
  for (const PurchaseInfo& purchase : std::exchange(waiting_, {})) game->onCompletePurchase(purchase);
}

void InAppManager::failPurchaseFromMarket() {
  PurchaseNotes().end("", productNo_);
  enableCaller();
}

void InAppAdaptor::RequestPurchase(int productNo, int price, bool gift) {
  purchasePLT(productNo, price, gift);
}
void InAppAdaptor::RequestConsume(const std::string& orderId) {
  consumeFromInvenPLT(orderId);
  if (!orderId.empty()) PurchaseNotes().end(orderId);
  PublisherSales::end(orderId);
}
void InAppAdaptor::RequestCompletePurchase(const PurchaseInfo& purchase) { RequestConsume(purchase.orderId); }

std::vector<PurchaseInfo> InAppAdaptor::GetUncompletePurchaseList() {
  std::vector<PurchaseInfo> purchases;
  Json::Value answer;
  Value::parse(isPublisherEdition() ? PublisherSales::list() : getUncompletePurchaseListPLT(), answer);
  const Json::Value& list = Value::member(answer, "list");
  for (size_t i = 0; list.isArray() && i < list.size(); ++i) {
    const Json::Value& row = Value::element(list, i);
    purchases.push_back({Value::integer(row, "item_no"), Value::text(row, "phone"),
                         Value::text(row, "order_id"), Value::text(row, "pid"), Value::text(row, "data"),
                         Value::text(row, "sigature")});
  }
  return purchases;
}
