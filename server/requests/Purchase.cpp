// What the store has sold, credited once for each order.
#include "Families.h"
#include "server/StoreReceipt.h"

namespace {

enum { Credited = 1, PurchaseFailed = 5, LoginNoLongerValid = 99 };

// The game sends the player's session key, the login page (for purchases left unfinished) has none yet.
Outcome charge(Call& call) {
  int64_t userId = call.number("user_id"), itemId = call.number("item_id");
  std::string orderId = call.text("order_id");
  if (call.request.isMember("user_key") &&
      call.db
          .row("SELECT 1 FROM players WHERE user_id = ? AND user_key = ? AND user_key <> ''", userId,
               call.text("user_key"))
          .isNull()) {
    return refuse(LoginNoLongerValid);
  }
  StoreReceipt receipt{call.text("data"), call.text("sig")};
  if (!checkReceipt(call.storeKey, receipt, itemId, orderId, call.text("pid"))) return refuse(PurchaseFailed);
  Json::Value worth = call.content.cashItem(itemId);
  if (worth.isNull()) return refuse(PurchaseFailed);

  const Json::Value earlier = call.db.row("SELECT user_id FROM orders WHERE order_id = ?", orderId);
  if (!earlier.isNull() && numberOf(earlier["user_id"]) != userId) return refuse(PurchaseFailed);
  int64_t gold = earlier.isNull() ? numberOf(worth["gold"]) : 0;
  int64_t coupon = earlier.isNull() ? numberOf(worth["coupon"]) : 0;
  call.db.change("INSERT OR IGNORE INTO orders VALUES (?, ?, ?, ?, ?, ?)", orderId, userId, itemId, gold,
                 coupon, call.now);
  call.db.change("UPDATE players SET gold = gold + ?, coupon = coupon + ? WHERE user_id = ?", gold, coupon,
                 userId);
  call.answer["item_id"] = Json::Int64(itemId);
  call.answer["order_id"] = orderId;
  call.answer["charge_first"] = 0;
  call.answer["gold"] = Json::Int64(gold);
  call.answer["coupon"] = Json::Int64(coupon);
  return Credited;
}

}  // namespace

std::vector<Request> purchaseRequests() {
  return {{"buy_charge.php",
           Caller::User,
           {number("item_id"), number("market_id"), text("phone"), text("order_id"), text("pid"),
            text("data", 8192), text("sig", 1024)},
           charge}};
}
