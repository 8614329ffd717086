// Collects what guests have paid, sells all food on a buffet at once, and sells materials.
#include <set>

#include "Classes/core/Rules.h"
#include "Families.h"
#include "Guests.h"
#include "Player.h"
#include "Things.h"

namespace {

Outcome reportSales(Call& call) {
  std::set<int64_t> tables;
  for (const Json::Value& entry : call.in["food_list"]) {
    const int64_t table = numberOf(entry["object_key"]);
    if (!tables.insert(table).second) continue;
    const auto count = [&entry](const char* name) {
      return std::clamp<int64_t>(numberOf(entry[name]), 0, INT32_MAX);
    };
    countSales(call, table, {count("sales_volume"), count("tip_count"), count("food_count")});
  }
  // After a long silence, as after a night in the background, `serveGuests` serves the guests of that time.
  call.change("UPDATE players SET guests_time = :now WHERE user_id = :user_id AND guests_time > :now - 600");
  return Ok;
}

int64_t tips(Call& call, int64_t price, int64_t count) {
  const int64_t gold = rules::tip(price * count, staff(call, ObjectKind::Entertainer));
  if (gold > 0) did(call, "TIPS", 0, gold);
  return gold;
}

int64_t priceOf(Call& call, const Json::Value& table) {
  return call.count("SELECT cost FROM growObjectT WHERE no = :no", {{"no", table["goods_no"]}});
}

void emptyTill(Call& call, const Json::Value& table) {
  call.change(R"(
      UPDATE things SET sales_volume = 0, tip_count = 0, goods_no = iif(goods_count > 0, goods_no, 0)
      WHERE object_key = :key)",
              {{"key", table["object_key"]}});
}

Outcome settle(Call& call) {
  countSales(call, call.number("object_key"), {call.number("food_count"), call.number("tip_count"), 0});
  const Json::Value table = findThing(call);
  if (table.isNull() || !isKeepTable(table) || numberOf(table["goods_no"]) == 0) return refuse();
  const int64_t price = priceOf(call, table);
  const int64_t gold =
      price * numberOf(table["sales_volume"]) + tips(call, price, numberOf(table["tip_count"]));
  emptyTill(call, table);
  credit(call, {0, gold});
  did(call, "EARN_GOLD", 0, gold);
  call.answer["add_gold"] = gold;
  giveCounts(call, call.answer);
  return Ok;
}

Outcome sellFood(Call& call) {
  countSales(call, call.number("object_key"),
             {INT32_MAX, call.number("tip_count"), call.number("goods_count")});
  const Json::Value table = findThing(call);
  if (table.isNull() || !isKeepTable(table) || numberOf(table["goods_no"]) == 0) return refuse();
  const int64_t left = numberOf(table["goods_count"]), coupons = rules::priceOfSellingOut(left);
  if (!pay(call, CostType::Coupons, coupons)) return refuse();
  const int64_t price = priceOf(call, table), servings = left + numberOf(table["sales_volume"]);
  const int64_t gold = price * servings, extra = tips(call, price, numberOf(table["tip_count"]));
  call.change("UPDATE things SET goods_count = 0 WHERE object_key = :object_key");
  emptyTill(call, table);
  credit(call, {0, gold + extra});
  did(call, "SELL", 0, left);
  did(call, "EARN_GOLD", 0, gold + extra);
  call.answer["food_id"] = table["goods_no"];
  call.answer["sell_count"] = servings;
  call.answer["sell_gold"] = gold;
  call.answer["tip_gold"] = extra;
  call.answer["sell_cost_coupon"] = coupons;
  giveCounts(call, call.answer);
  return Ok;
}

Outcome sellMaterial(Call& call) {
  const int64_t no = call.number("material_id"), count = call.number("sell_count");
  if (!addMaterial(call, no, -count)) return refuse();
  const int64_t price = call.count("SELECT sellCostByMenu FROM growObjectT WHERE no = :material_id");
  credit(call, {0, price * count});
  did(call, "SELL_MATERIAL", no, count);
  call.answer["material_id"] = no;
  call.answer["sell_count"] = count;
  call.answer["sell_gold"] = price * count;
  giveCounts(call, call.answer);
  return Ok;
}

}  // namespace

std::vector<Request> salesRequests() {
  return {
      {"sell_save.php", Caller::Player, {list("food_list", 100)}, reportSales},
      {"sales_settlement.php",
       Caller::Player,
       {THING_FIELDS, number("food_id"), number("food_count", 0, INT32_MAX),
        number("tip_count", 0, INT32_MAX)},
       settle},
      {"sell_food.php",
       Caller::Player,
       {THING_FIELDS, number("goods_count", 0, INT32_MAX), number("tip_count", 0, INT32_MAX)},
       sellFood},
      {"sell_material.php",
       Caller::Player,
       {number("material_id"), number("sell_count", 1, INT32_MAX)},
       sellMaterial},
  };
}
