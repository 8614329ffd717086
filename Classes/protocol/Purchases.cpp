// Buys land and items, reports products that were paid with real money, and trades collections.
#include <set>

#include "app/AdBrixController.h"
#include "app/GameCenterAdaptor.h"
#include "app/InAppManager.h"
#include "core/Contract.h"
#include "core/ServerDefine.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "menu/SaleMarketMenu.h"
#include "platform/PlatformCalls.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/PlayerLists.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "scene/Windows.h"

namespace {

constexpr int kExpansion = 2, kItem = 3;  // kinds of analytics events

void pay(int event, int no, const Json::Value& answer) {
  const int64_t gold = Value::number(answer, "gold"), coupon = Value::number(answer, "coupon");
  AdBrixController::retention(event, no, gold, coupon);
  addGold(-gold);
  addCoupons(-coupon);
}

void unlockAchievement(const AreaExpandData& area) {
  constexpr int kFarm = 0, kFirstOfFarm = 34, kFirstOfStore = 30;
  if (area.getLevel() < 2 || area.getLevel() > 5) return;
  const int first = area.getType() == kFarm ? kFirstOfFarm : kFirstOfStore;
  GameCenterAdaptor::UnlockAchievement(first + area.getLevel() - 2);
}

void askOfferWall(const char* endpoint) {
  const GameRequest request{.endpoint = endpoint,
                            .fields = {{"market_id", getMarketIdPLT()}},
                            .patience = kForever,
                            .needsAnswer = true};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    const int64_t coupons = Value::number(answer, "reward_count");
    if (result != Result::Ok || coupons < 1) return;
    addCoupons(coupons);
    Game* game = Game::getInstance();
    if (auto* market = game->windows().get(Windows::kMarket))
      return market->addChild(FreeCouponRewardPopup::create(market, nullptr, coupons));
    NotifyManager::Instance().add(FreeCouponRewardNotify{coupons});
    game->checkNotify();
  });
}

}  // namespace

void requests::getOfferWallRewards() {
  if (ServerDefine::Instance().getIsTnkAdEnabled()) askOfferWall("get_tnk_rewad.php");
  if (ServerDefine::Instance().getIsTapJoyAdEnabled()) askOfferWall("get_tapjoy_rewad.php");
}

void requests::buyExpand(int expandNo) {
  const GameRequest request{
      .endpoint = "buy_expand.php", .fields = {{"expand_id", expandNo}}, .busy = Busy::Wheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result != Result::Ok) return Game::getInstance()->showRefreshButton();
    const int no = Value::integer(answer, "expand_id");
    pay(kExpansion, no, answer);
    if (const AreaExpandData* area = DataManager::Instance().getAreaExpandData(no)) {
      unlockAchievement(*area);
      LoginUser::Instance().setAreaExpandLevel(area->getType(), area->getLevel());
    }
    storeCounts(answer);
  });
}

void requests::buyItem(int itemNo) {
  const GameRequest request{
      .endpoint = "buy_item.php", .fields = {{"item_id", itemNo}}, .busy = Busy::PlatformWheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result != Result::Ok) return Game::getInstance()->showRefreshButton();
    const int no = Value::integer(answer, "item_id");
    pay(kItem, no, answer);
    ItemInven::Instance().add(no, 1);
    storeCounts(answer);
  });
}

void requests::tradeCollection(int no, const std::function<void(int, int)>& traded) {
  const GameRequest request{
      .endpoint = "trade_collection.php", .fields = {{"collection_id", no}}, .busy = Busy::PlatformWheel};
  GameRequest::send(request, [traded](int result, const Json::Value& answer) {
    if (result != Result::Ok) return Game::getInstance()->showRefreshButton();
    readItems(answer);
    const int type = Value::integer(answer, "reward_type"), value = Value::integer(answer, "reward_value");
    if (type == GiftType::Gold) addGold(value);
    if (type == GiftType::Coupons) addCoupons(value);
    traded(type, value);
    creditLevel(answer);
    openMissions(answer);
    storeCounts(answer);
  });
}

namespace {

std::map<std::string, Json::Value> purchaseFields(const PurchaseInfo& purchase) {
  std::map<std::string, Json::Value> fields = {{"item_id", purchase.itemNo}, {"market_id", getMarketIdPLT()},
                                               {"phone", purchase.phone},    {"order_id", purchase.orderId},
                                               {"pid", purchase.productId},  {"data", purchase.data},
                                               {"sig", purchase.signature}};
  if (!purchase.buddyId.empty()) fields["buddy_id"] = purchase.buddyId;
  return fields;
}

constexpr int kPurchaseFailed = 5;

// Opens a popup over the shop, or over the game when the shop has closed.
template <class Kind, class... Values>
void tell(const Ptr<BaseLayer>& shop, const Values&... values) {
  Game* game = Game::getInstance();
  BaseLayer* screen = shop->isRunning() || !game ? shop.get() : game;
  screen->addChild(Kind::create(screen, screen == game ? game : nullptr, values...));
}

// The ids of orders whose report got no answer. A popup has told the player that the game will try again.
std::set<std::string> interrupted;

void tellInterrupted(const std::string& order) {
  interrupted.insert(order);
  Game* game = Game::getInstance();
  // After `reconnect`, the game reports the purchase again.
  if (game) Popup::ask(game, PurchaseFailPopup::create(game, nullptr), [game](int) { game->reconnect(); });
}
void handInLater() {
  constexpr float kPause = 60;
  const auto handIn = [](float) { InAppManager::Instance().resumeUnfinished(); };
  if (Game* game = Game::getInstance()) game->scheduleOnce("unfinished purchases", handIn, kPause);
}

// Makes the request that reports a purchase.
GameRequest recordOf(const PurchaseInfo& purchase, const BaseLayer* shop) {
  const bool isShop = shop != Game::getInstance();
  const auto interrupt = [order = purchase.orderId] { tellInterrupted(order); };
  return {.endpoint = purchase.buddyId.empty() ? "buy_charge.php" : "buy_gift.php",
          .fields = purchaseFields(purchase),
          .busy = isShop ? Busy::Wheel : Busy::Unseen,
          .lost = isShop ? std::function<void()>(interrupt) : handInLater};
}

bool isNewRefusal(const std::string& order) {
  static std::set<std::string> refused;
  return refused.insert(order).second;
}

void buyGift(const PurchaseInfo& purchase, const Ptr<BaseLayer>& shop, const std::function<bool()>& retry) {
  GameRequest::send(recordOf(purchase, shop), [=](int result, const Json::Value& answer) {
    if (result != Result::Ok) {
      if ((retry && retry()) || !isNewRefusal(purchase.orderId)) return;
      if (result == kPurchaseFailed) tell<PurchaseFailPopup>(shop);
      return;
    }
    const int no = Value::integer(answer, "item_id");
    if (const ChargeData* item = DataManager::Instance().getChargeData(no))
      tell<CouponGiftCompletePopup>(shop, purchase.buddyName, item->getReward(), item->getType());
    InAppAdaptor::RequestConsume(Value::text(answer, "order_id"));
    AdBrixController::giftBuy(no);
  });
}

// Reports a purchase that another player of this device has paid for. Gifts wait until the payer logs in.
void buyForPayer(const PurchaseInfo& purchase) {
  if (!purchase.buddyId.empty()) return;
  GameRequest request = recordOf(purchase, Game::getInstance());
  request.fields["user_id"] = purchase.payerId;
  request.hasSession = request.isChange = false;
  GameRequest::send(request, [purchase](int result, const Json::Value&) {
    if (result != Result::Ok) return;
    NotifyManager::Instance().keepFor(purchase.payerId, PurchaseNotify{});
    InAppAdaptor::RequestConsume(purchase.orderId);
  });
}

}  // namespace

void requests::buyCharge(const PurchaseInfo& purchase, BaseLayer* shop, const std::function<bool()>& retry) {
  const Ptr<BaseLayer> screen = shop;
  const std::string &payer = purchase.payerId, &buddy = purchase.buddyId,
                    &player = LoginUser::Instance().getID();
  if (!payer.empty() && payer != player) return buyForPayer(purchase);
  if (!buddy.empty() && buddy != player) return buyGift(purchase, screen, retry);
  const bool isSale = dynamic_cast<SaleMarketMenu*>(shop) != nullptr;
  GameRequest request = recordOf(purchase, shop);
  if (request.busy != Busy::Unseen) {
    screen->ctrBtn(false);
    request.ended = [screen] { screen->ctrBtn(true); };
  }
  GameRequest::send(request, [=](int result, const Json::Value& answer) {
    if (result != Result::Ok) {
      if ((retry && retry()) || !isNewRefusal(purchase.orderId)) return;
      if (result == kPurchaseFailed) return tell<PurchaseFailPopup>(screen);
      return messageBox(fillText("buy_charge : %d", {result}), isSale ? "Sever fail" : "Warning");
    }
    const int64_t gold = Value::number(answer, "gold"), coupon = Value::number(answer, "coupon");
    if (gold > 0) {
      addGold(gold);
    } else if (coupon > 0) {
      addCoupons(coupon);
    }
    const bool isPromised = interrupted.erase(purchase.orderId) > 0;
    if (gold > 0 || coupon > 0 || isPromised) tell<PurchaseThanksPopup>(screen);
    InAppAdaptor::RequestConsume(Value::text(answer, "order_id"));
    if (!isSale) AdBrixController::buy(Value::integer(answer, "item_id"));
  });
}
