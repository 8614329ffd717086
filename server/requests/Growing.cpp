// Harvesting, cooking, and paying coupons to finish fields and dishes at once.
#include <algorithm>

#include "Classes/core/Rules.h"
#include "Families.h"
#include "Player.h"
#include "Restaurant.h"
#include "Things.h"

namespace {

enum {
  Refused = 0,
  Ok = 1,
  BarnFullForAll = 2,
  PartsLacking = 4,
  BarnFull = 5,
  NoKeepTable = 5,
};

bool isReady(Call& call, const Json::Value& thing) {
  return numberOf(thing["end_time"]) > 0 && numberOf(thing["end_time"]) <= call.number("now") + kClockSlack;
}

rules::Growth growthOf(const Json::Value& thing) {
  return {numberOf(thing["start_time"]), numberOf(thing["end_time"])};
}

int64_t grown(const Json::Value& field, int64_t time) {
  return rules::grownPieces(growthOf(field), time, numberOf(field["materialOutput"]),
                            numberOf(field["materialProduceTime"]));
}

int64_t ripeSince(const Json::Value& field, int64_t pieces) {
  const auto [start, end] = growthOf(field);
  return std::min(end, start + rules::growingTime(pieces, numberOf(field["materialProduceTime"])));
}

// The extra pieces that a full harvest has during a friend's care, and once after the care.
int64_t bonusOfCare(Call& call, const Json::Value& field) {
  const Json::Value care =
      call.row("SELECT help_no, end_time FROM helps WHERE kind = 0 AND object_key = :key AND start_time > 0",
               {{"key", field["object_key"]}});
  if (care.isNull()) return 0;
  if (numberOf(care["end_time"]) <= call.number("now"))
    call.change("DELETE FROM helps WHERE help_no = :no", {{"no", care["help_no"]}});
  return numberOf(field["materialBonusOutput"]);
}

bool harvest(Call& call, const Json::Value& field, Json::Value& answer) {
  const int64_t output = numberOf(field["materialOutput"]),
                ripe = grown(field, call.number("now") + kClockSlack), room = roomForMaterials(call);
  if (ripe <= 0 || room <= 0) return false;
  const int64_t count = std::min(room, ripe + (ripe == output && room > ripe ? bonusOfCare(call, field) : 0));
  addMaterial(call, numberOf(field["materialNo"]), count);
  // Ripe pieces that the barn cannot take stay on the field.
  const int64_t left =
      rules::growingTime(std::max<int64_t>(ripe - count, 0), numberOf(field["materialProduceTime"]));
  grow(call, field, std::max(call.number("now"), ripeSince(field, ripe)) - left);
  did(call, "HARVEST", numberOf(field["materialNo"]), count);
  const int64_t xp =
      numberOf(field["materialRewardXp"]) * std::min(count, output) / std::max<int64_t>(output, 1);
  answer["pickup"] = reward(call, {xp});
  Json::Value& results = answer["results"];
  const Json::Value again = findThing(call, numberOf(field["object_key"]), numberOf(field["object_no"]));
  for (const char* name : {"object_key", "object_no", "start_time", "end_time"}) results[name] = again[name];
  results["material_id"] = field["materialNo"];
  results["material_count"] = count;
  results["reward_xp"] = xp;
  copyCounts(answer["pickup"], results);
  return true;
}

Outcome harvestMaterial(Call& call) {
  const Json::Value field = findThing(call);
  if (field.isNull() || !isField(field)) return refuse();
  if (harvest(call, field, call.answer)) return Ok;
  return refuse(roomForMaterials(call) > 0 ? Refused : BarnFull);
}

Outcome harvestAll(Call& call) {
  if (!call.has("SELECT 1 FROM things WHERE user_id = :user_id AND object_no = :no AND installed",
                {{"no", ObjectNo::HarvestHouse}}))
    return refuse();
  Json::Value& list = call.answer["batch_list"] = Json::Value(Json::arrayValue);
  // Harvests in an order that keeps the amounts of all materials similar, in case the barn gets full.
  for (const Json::Value& field : call.rows(R"(
           SELECT placed.*, sum(materialOutput) OVER () AS ripe FROM placed JOIN players USING (user_id)
           WHERE user_id = :user_id AND is_field(type) AND end_time <= :now
           ORDER BY sum(materialOutput) OVER (PARTITION BY materialNo ORDER BY object_key) + CASE materialNo
             WHEN 101 THEN material1 WHEN 102 THEN material2 WHEN 103 THEN material3 ELSE material4 END)")) {
    // Room for less than a tenth of it all is not worth one of the day's harvests.
    if (list.empty() && roomForMaterials(call) * 10 < numberOf(field["ripe"])) return refuse(BarnFullForAll);
    Json::Value entry;
    if (harvest(call, field, entry)) list.append(entry);
  }
  if (!list.empty()) {
    if (call.change("UPDATE players SET batch_count = batch_count - 1 WHERE user_id = :user_id AND "
                    "batch_count > 0") == 0)
      return refuse();
    did(call, "BATCH", 0);
  }
  call.answer["rest_count"] = call.count("SELECT batch_count FROM players WHERE user_id = :user_id");
  call.answer["is_levelup"] = 0;
  giveCounts(call, call.answer);
  return Ok;
}

void addHarvests(Call& call, int64_t count) {
  call.answer["rest_count"] = call.count(
      "UPDATE players SET batch_count = batch_count + :count WHERE user_id = :user_id RETURNING batch_count",
      {{"count", count}});
}

Outcome buyHarvests(Call& call) {
  const int64_t price = constant(call, "batch_coupon");
  if (!pay(call, CostType::Coupons, price)) return refuse();
  addHarvests(call, constant(call, "batch_charge"));
  call.answer["coupon"] = price;
  return Ok;
}

Outcome tradeForHarvests(Call& call) {
  const std::vector<Part> pieces = piecesOf(call, kCharmCollection, constant(call, "batch_help_count"));
  if (pieces.empty() || !takeItems(call, pieces)) return refuse(PartsLacking);
  addHarvests(call, constant(call, "batch_help_charge"));
  giveItemCounts(call, pieces);
  return Ok;
}

Outcome startCook(Call& call) {
  const Json::Value table = findThing(call);
  if (table.isNull() || !isCookTable(table) || numberOf(table["end_time"]) > 0) return refuse();
  for (const Json::Value& need : call.rows(R"(
           SELECT material.no, CASE material.type WHEN 0 THEN food.requiredMaterialNum_1
             WHEN 1 THEN food.requiredMaterialNum_2 WHEN 2 THEN food.requiredMaterialNum_3
             ELSE food.requiredMaterialNum_4 END AS each
           FROM growObjectT AS food JOIN growObjectT AS material ON material.groupType = 2
           WHERE food.no = :food)",
                                           {{"food", table["foodNo1"]}})) {
    if (!addMaterial(call, numberOf(need["no"]), -numberOf(need["each"]) * numberOf(table["foodOutput1"])))
      return refuse();
  }
  const int64_t now = call.number("now");
  const int64_t start = std::clamp(numberOf(table["start_time"]), now, now + kClockSlack);
  call.change(
      "UPDATE things SET start_time = :start, end_time = :end WHERE object_key = :key",
      {{"key", table["object_key"]}, {"start", start}, {"end", start + numberOf(table["foodProduceTime1"])}});
  call.give(call.row("SELECT object_no, start_time, end_time FROM things WHERE object_key = :object_key"));
  giveCounts(call, call.answer);
  return Ok;
}

// `shown` is the price on the game's button.
int64_t priceOfHurry(Call& call, const Json::Value& thing, int64_t shown) {
  const int64_t now = call.number("now") + kClockSlack;
  if (isField(thing))
    return rules::priceOfRipeness(numberOf(thing["materialOutput"]) - grown(thing, now),
                                  numberOf(thing["materialRewardXp"]));
  const int64_t cost = call.count("SELECT cost FROM growObjectT WHERE no = :no", {{"no", thing["foodNo1"]}});
  const auto priceBy = [&](const char* wholeTime) {
    return rules::priceOfDish(numberOf(thing["end_time"]) - now, numberOf(thing[wholeTime]),
                              numberOf(thing["foodOutput1"]) * cost);
  };
  const int64_t alone = priceBy("foodProduceTime1"), withCrew = priceBy("crewProduceTime");
  if (call.has("SELECT 1 FROM helps WHERE object_key = :object_key AND start_time > 0")) return withCrew;
  return std::max(alone, std::min(shown, withCrew));  // the button can show `withCrew` without a crew
}

void endCrewsWork(Call& call) {
  call.change("UPDATE helps SET end_time = min(end_time, :now) WHERE kind = 1 AND object_key = :object_key");
  payCrews(call);
}

Outcome hurry(Call& call) {
  const Json::Value thing = findThing(call);
  if (thing.isNull() || !(isField(thing) || isCookTable(thing)) || numberOf(thing["end_time"]) == 0)
    return refuse();
  const int64_t shown = call.number("coupon"), price = priceOfHurry(call, thing, shown);
  if (shown > 0 && price > shown) return refuse();
  if (!pay(call, CostType::Coupons, price)) return refuse();
  if (!isReady(call, thing)) {
    call.change("UPDATE things SET end_time = :now WHERE object_key = :object_key");
    endCrewsWork(call);
  }
  call.answer["object_no"] = thing["object_no"];
  call.answer["coupon"] = price;
  giveCounts(call, call.answer);
  return Ok;
}

int64_t findInTheKitchen(Call& call, int64_t food) {
  const Json::Value record = call.row("SELECT * FROM growObjectT WHERE no = :food", {{"food", food}});
  for (const char* i : {"1", "2", "3", "4"}) {
    const int64_t item = numberOf(record[std::string("rewardItemNo_") + i]);
    if (item >= 0 && draw(call, 100) < numberOf(record[std::string("rewardItemPercent_") + i]))
      return missingPiece(call, item);
  }
  return -1;
}

// Moves a cooked dish to a keep table with the same dish, or else to an empty one.
Outcome harvestFood(Call& call) {
  const Json::Value table = findThing(call);
  if (table.isNull() || !isCookTable(table) || !isReady(call, table)) return refuse();
  const Json::Value stand = call.row(R"(
      SELECT object_key, object_no FROM placed
      WHERE user_id = :user_id AND is_keep_table(type) AND installed AND goods_no IN (0, :food)
      ORDER BY goods_no DESC, goods_count, object_key LIMIT 1)",
                                     {{"food", table["foodNo1"]}});
  if (stand.isNull()) return refuse(NoKeepTable);
  call.change(
      "UPDATE things SET goods_no = :food, goods_count = goods_count + :count WHERE object_key = :key",
      {{"food", table["foodNo1"]}, {"count", table["foodOutput1"]}, {"key", stand["object_key"]}});
  call.change("UPDATE things SET start_time = end_time, end_time = 0 WHERE object_key = :object_key");
  endCrewsWork(call);
  call.change("DELETE FROM helps WHERE object_key = :object_key");
  const int64_t food = numberOf(table["foodNo1"]), item = findInTheKitchen(call, food);
  if (item >= 0) addStock(call, Items, item, 1);
  did(call, "COOK", food);
  call.answer["pickup_xp"] = reward(call, {numberOf(table["foodRewardXp1"])});
  call.answer["pickup_item"] = reward(call, {});
  Json::Value& results = call.answer["results"];
  results["object_key"] = table["object_key"];
  results["object_no"] = table["object_no"];
  results["food_id"] = table["foodNo1"];
  results["food_count"] = table["foodOutput1"];
  results["reward_xp"] = table["foodRewardXp1"];
  results["reward_item"] = item;
  results["stand_key"] = stand["object_key"];
  results["stand_id"] = stand["object_no"];
  copyCounts(call.answer["pickup_item"], results);
  return Ok;
}

Outcome takePresent(Call& call) {
  const Json::Value thing = findThing(call);
  if (thing.isNull()) return refuse();
  const Json::Value present = call.row(R"(
      SELECT touchGold, delay FROM touchGoldT JOIN touchRewardT ON touchRewardT.no = :reward WHERE touchGoldT.no = :no)",
                                       {{"reward", thing["touchRewardNo"]}, {"no", thing["no"]}});
  if (present.isNull()) return refuse();
  const int64_t due = numberOf(thing["present_time"]) + numberOf(present["delay"]);
  if (call.number("now") + kClockSlack < due) return refuse();
  call.change("UPDATE things SET present_time = max(:now, :due) WHERE object_key = :key",
              {{"due", due}, {"key", thing["object_key"]}});
  call.change("UPDATE players SET bonus_time = :now WHERE user_id = :user_id");
  did(call, "TOUCH", 0);
  credit(call, {0, numberOf(present["touchGold"])});
  call.answer["action_reward"] = present["touchGold"];
  giveCounts(call, call.answer);
  return Ok;
}

}  // namespace

std::vector<Request> growingRequests() {
  const std::vector<Field> thing = {THING_FIELDS}, hurried = {THING_FIELDS, maybe(number("coupon"))};
  return {
      {"harvest_material.php", Caller::Player, thing, harvestMaterial},
      {"instantly_growth.php", Caller::Player, hurried, hurry},
      {"start_cook.php", Caller::Player, thing, startCook},
      {"instantly_cook.php", Caller::Player, hurried, hurry},
      {"harvest_food.php", Caller::Player, thing, harvestFood},
      {"action_save.php", Caller::Player, thing, takePresent},
      {"batch_harvest.php", Caller::Player, {}, harvestAll},
      {"batch_charge.php", Caller::Player, {}, buyHarvests},
      {"batch_charge_help.php", Caller::Player, {}, tradeForHarvests},
  };
}
