// Buying items and a larger farm or restaurant, and trading full collections for rewards.
#include "Families.h"
#include "Player.h"

namespace {

Outcome expand(Call& call) {
  const Json::Value area = call.row(R"(
      SELECT expandT.* FROM expandT JOIN players ON user_id = :user_id
      WHERE no = :expand_id AND players.level >= enabledLevel
        AND expandT.level = iif(type = 0, farm_level, store_level) + 1)");
  if (area.isNull() || !payFor(call, area, 1, call.answer)) return refuse();
  call.change(
      "UPDATE players SET farm_level = farm_level + (:area = 0), store_level = store_level + (:area = 1) "
      "WHERE user_id = :user_id",
      {{"area", area["type"]}});
  call.answer["expand_id"] = area["no"];
  giveCounts(call, call.answer);
  return Ok;
}

Outcome buyItem(Call& call) {
  const Json::Value item = call.row("SELECT * FROM itemT WHERE no = :item_id");
  if (item.isNull() || !pay(call, CostType::Coupons, numberOf(item["cost"]))) return refuse();
  addStock(call, Items, numberOf(item["no"]), 1);
  call.answer["item_id"] = item["no"];
  call.answer["gold"] = 0;
  call.answer["coupon"] = item["cost"];
  giveCounts(call, call.answer);
  return Ok;
}

Outcome tradeCollection(Call& call) {
  enum { Experience = 0, InGold = 1, InCoupons = 2 };
  const Json::Value collection = call.row(R"(
      SELECT * FROM collectionT JOIN players ON user_id = :user_id WHERE no = :collection_id AND level >= enabledLevel)");
  if (collection.isNull()) return refuse();
  const std::vector<Part> pieces = piecesOf(call, numberOf(collection["no"]), 1);
  if (pieces.empty() || !takeItems(call, pieces)) return refuse();
  did(call, "TRADE", numberOf(collection["no"]));
  const int64_t type = numberOf(collection["rewardType"]), value = numberOf(collection["reward"]);
  call.give(reward(
      call, {type == Experience ? value : 0, type == InGold ? value : 0, type == InCoupons ? value : 0}));
  call.answer["collection_id"] = collection["no"];
  call.answer["reward_type"] = collection["rewardType"];
  call.answer["reward_value"] = collection["reward"];
  giveItemCounts(call, pieces);
  return Ok;
}

}  // namespace

std::vector<Request> buyingRequests() {
  return {
      {"buy_expand.php", Caller::Player, {number("expand_id")}, expand},
      {"buy_item.php", Caller::Player, {number("item_id")}, buyItem},
      {"trade_collection.php", Caller::Player, {number("collection_id")}, tradeCollection},
  };
}
