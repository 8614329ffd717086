// What the store has sold, credited once for each order.
#include "Families.h"
#include "Player.h"
#include "server/StoreReceipt.h"

namespace {

enum { Credited = 1, PurchaseFailed = 5, LoginNoLongerValid = 99 };
constexpr int kGold = 0;  // the type of products that are gold; the others are coupons

Outcome charge(Call& call) {
  // The game sends the player's session key; the login page, for purchases left unfinished, has none yet.
  if (!call.text("user_key").empty() &&
      !call.has("SELECT 1 FROM players WHERE user_id = :user_id AND user_key = :user_key")) {
    return refuse(LoginNoLongerValid);
  }
  StoreReceipt receipt{call.text("data"), call.text("sig")};
  if (!checkReceipt(call.storeKey, receipt, call.number("item_id"), call.text("order_id"),
                    call.text("pid"))) {
    return refuse(PurchaseFailed);
  }
  // What is no longer offered may have been paid before.
  const Json::Value item = call.row("SELECT type, reward FROM chargeT WHERE no = :item_id AND no <> 0");
  if (item.isNull()) return refuse(PurchaseFailed);

  // An account that has moved reports the order with its player on the new server.
  const Json::Value earlier = call.row(R"(
      SELECT account_id = (SELECT account_id FROM players WHERE user_id = :user_id) AS ours
      FROM orders JOIN players USING (user_id) WHERE order_id = :order_id)");
  if (!earlier.isNull() && numberOf(earlier["ours"]) == 0) return refuse(PurchaseFailed);
  const Json::Value reward = earlier.isNull() ? item["reward"] : Json::Value(0);
  bool isGold = numberOf(item["type"]) == kGold;
  call.in["gold"] = isGold ? reward : Json::Value(0);
  call.in["coupon"] = isGold ? Json::Value(0) : reward;
  call.change("INSERT OR IGNORE INTO orders VALUES (:order_id, :user_id, :item_id, :gold, :coupon, :now)");
  ::reward(call, {0, call.number("gold"), call.number("coupon")});
  for (const char* name : {"item_id", "order_id", "gold", "coupon"}) call.answer[name] = call.in[name];
  call.answer["charge_first"] = 0;
  return Credited;
}

}  // namespace

std::vector<Request> purchaseRequests() {
  return {{"buy_charge.php",
           Caller::User,
           {maybe(text("user_key")), number("item_id"), number("market_id"), text("phone"), text("order_id"),
            text("pid"), text("data", 8192), text("sig", 1024)},
           charge}};
}
