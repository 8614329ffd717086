// Credits purchases for money, once for each order.
#include "Families.h"
#include "Friends.h"
#include "Player.h"
#include "server/StoreReceipt.h"

namespace {

enum { Credited = 1, PurchaseFailed = 5 };
constexpr int kGold = 0;

// Finds PAYER in a payload of the publisher's own shop: "...-1-PAYER-ITEM" or, for a gift,
// "...-2-PAYER-ITEM-FRIEND".
std::string payerIn(const std::string& payload, const std::string& kind, const std::string& sold) {
  if (!payload.ends_with(sold)) return "";
  const std::string start = payload.substr(0, payload.size() - sold.size());
  const std::string payer = start.substr(start.rfind('-') + 1);
  return start.ends_with(kind + payer) ? payer : "";
}

// Whether `payer` belongs to the player's account or to a closed account.
bool isOurs(Call& call, const Json::Value& payer) {
  return isSelf(call, payer) || call.has(R"(
      SELECT 1 FROM players JOIN accounts USING (account_id) WHERE user_id = :payer AND with_reason <> 0)",
                                         {{"payer", numberOf(payer)}});
}

// "data" is the store's receipt. It is empty for purchases in the publisher's own shop.
bool isPaid(Call& call) {
  const std::string data = call.text("data"), signature = call.text("sig");
  if (!data.empty()) {
    return checkReceipt(call.storeKey, {data, signature}, call.number("item_id"), call.text("order_id"),
                        call.text("pid"));
  }
  const bool gift = call.in.isMember("buddy_id");
  const std::string payer = payerIn(signature, gift ? "-2-" : "-1-",
                                    "-" + call.text("item_id") + (gift ? "-" + call.text("buddy_id") : ""));
  const Json::Value item = call.row("SELECT cost FROM chargeT WHERE no = :item_id");
  const auto paid = checkTrade(call.storeKey, call.text("order_id"), signature);
  return paid && !item.isNull() && isOurs(call, payer) && *paid == numberOf(item["cost"]);
}

// Checks and stores a purchase. Sets "gold" and "coupon" in `call.in`, both 0 if it was stored before.
Outcome settle(Call& call) {
  // The login page, which completes unfinished purchases, has no session key yet.
  if (!call.text("user_key").empty() &&
      !call.has("SELECT 1 FROM players WHERE user_id = :user_id AND user_key = :user_key")) {
    return refuseSession(call);
  }
  const Json::Value earlier = call.row("SELECT user_id FROM orders WHERE order_id = :order_id");
  const bool isValid = earlier.isNull() ? isPaid(call) : isOurs(call, earlier["user_id"]);
  const Json::Value item = call.row("SELECT type, reward FROM chargeT WHERE no = :item_id AND no <> 0");
  if (!isValid || item.isNull()) return refuse(PurchaseFailed);

  const Json::Value reward = earlier.isNull() ? item["reward"] : Json::Value(0);
  bool isGold = numberOf(item["type"]) == kGold;
  call.in["gold"] = isGold ? reward : Json::Value(0);
  call.in["coupon"] = isGold ? Json::Value(0) : reward;
  call.change("INSERT OR IGNORE INTO orders VALUES (:order_id, :user_id, :item_id, :gold, :coupon, :now)");
  for (const char* name : {"item_id", "order_id"}) call.answer[name] = call.in[name];
  return Credited;
}

Outcome charge(Call& call) {
  const Outcome settled = settle(call);
  if (settled.result != Credited) return settled;
  if (call.text("user_key").empty()) call.in["user_id"] = playsAs(call);
  credit(call, {0, call.number("gold"), call.number("coupon")});
  for (const char* name : {"gold", "coupon"}) call.answer[name] = call.in[name];
  call.answer["charge_first"] = 0;
  return Credited;
}

// Gives a purchase to a friend, or back to the payer if the friend is a neighbour or can no longer play.
Outcome sendGift(Call& call) {
  if (isSelf(call, call.in["buddy_id"])) return charge(call);
  const Json::Value receiver = call.row(R"(
      SELECT iif(state = 0 AND with_reason = 0 AND neighbour = 0, :buddy_id, :user_id) AS id,
        iif(neighbour > 0, :buddy_id, :user_id) AS sender
      FROM players JOIN accounts USING (account_id) WHERE user_id = :buddy_id)");
  if (receiver.isNull()) return refuse(PurchaseFailed);
  const Outcome settled = settle(call);
  if (settled.result != Credited) return settled;
  const int64_t gold = call.number("gold"), count = gold + call.number("coupon");
  if (count == 0) return Credited;
  call.change(R"(
      INSERT INTO news (user_id, kind, other_id, nickname, title, type, count, time)
      SELECT :receiver, 0, user_id, nickname, iif(neighbour > 0, :thanks, ''), :type, :count, :now
      FROM players WHERE user_id = :sender)",
              {{"thanks", saying(call, "phrase_thanks")},
               {"type", gold > 0 ? 1 : 2},
               {"count", count},
               {"receiver", receiver["id"]},
               {"sender", receiver["sender"]}});
  return Credited;
}

}  // namespace

std::vector<Request> purchaseRequests() {
  const std::vector<Field> purchase = {maybe(text("user_key")), number("item_id"), number("market_id"),
                                       text("phone"),           text("order_id"),  text("pid"),
                                       text("data", 8192),      text("sig", 1024)};
  std::vector<Field> gift = purchase;
  gift.push_back(number("buddy_id"));
  return {{"buy_charge.php", Caller::User, purchase, charge, true},
          {"buy_gift.php", Caller::Player, gift, sendGift}};
}
