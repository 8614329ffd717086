// Buying, placing, moving, storing and selling things.
#include "Families.h"
#include "Player.h"
#include "Things.h"

namespace {

enum { SalesOnItToSell = 7, SalesOnItToStore = 8 };

Spot wantedSpot(Call& call) { return {call.number("x"), call.number("y"), call.number("object_direction")}; }

bool isForSale(Call& call, const Json::Value& record) {
  enum { ByLevel = 0, ByMission = 1 };
  const Values object = {{"no", record["no"]}, {"mission", MissionNo::Restaurant}};
  const int64_t no = numberOf(record["no"]), limit = numberOf(record["limitedType"]);
  if (numberOf(record["isDelete"]) != 0) return false;
  if (limit == ByLevel && progress(call, "LEVEL", 0) < numberOf(record["enabledLevel"])) return false;
  if (limit != ByLevel &&
      (limit != ByMission ||
       !call.has("SELECT 1 FROM unlocked WHERE user_id = :user_id AND object_no = :no", object)))
    return false;
  if (no == ObjectNo::Restaurant &&
      !call.has("SELECT 1 FROM missions WHERE user_id = :user_id AND mission_no = :mission", object))
    return false;
  const bool isThere = inStock(call, Objects, no) > 0 ||
                       call.has("SELECT 1 FROM things WHERE user_id = :user_id AND object_no = :no", object);
  return numberOf(record["unique"]) == 0 || !isThere;
}

bool isWithinLimits(Call& call, const Json::Value& record) {
  if (numberOf(record["pollution"]) > 0) {
    const Json::Value farm = call.row(R"(
        SELECT sum(pollution) AS dirt, sum(iif(installed, purify, 0)) AS green FROM placed
        WHERE user_id = :user_id AND groupType = 0)");
    if (numberOf(farm["dirt"]) + numberOf(record["pollution"]) > numberOf(farm["green"])) return false;
  }
  const int kind = kindOf(record);
  if (!isCookTable(kind) && !isKeepTable(kind)) return true;
  const TableLimit limit = isCookTable(kind) ? cookTables(call) : keepTables(call);
  return limit.count < limit.base + limit.staff;
}

// The key of the tile to replace: 0 when the request names none, -1 when the named tile cannot be replaced.
int64_t replaced(Call& call, const Json::Value& record, const Spot& spot) {
  if (!call.in.isMember("put_object_key")) return 0;
  const Json::Value under = findThing(call, call.number("put_object_key"), call.number("put_object_no"));
  bool fits = isTile(record) && under["type"] == record["type"] && under["no"] != record["no"] &&
              numberOf(under["x"]) == spot.x && numberOf(under["y"]) == spot.y &&
              (kindOf(record) != ObjectKind::WallTile || numberOf(under["direction"]) == spot.direction);
  return fits ? numberOf(under["object_key"]) : -1;
}

void store(Call& call, const Json::Value& thing) {
  takeAway(call, thing);
  addStock(call, Objects, numberOf(thing["object_no"]), 1);
}

bool putUp(Call& call, const Json::Value& record, bool installed, Json::Value& into) {
  const Spot spot = wantedSpot(call);
  const int64_t under = replaced(call, record, spot);
  if (under < 0 || call.in["area_type"] != record["groupType"] || !isFree(call, record, spot, under))
    return false;
  if (under > 0) store(call, findThing(call, under, call.number("put_object_no")));
  const int64_t key = place(call, record, spot, installed);
  const Json::Value thing = findThing(call, key, numberOf(record["no"]));
  for (const char* name : {"object_key", "object_no", "start_time", "end_time"}) into[name] = thing[name];
  into["object_text"] = thing["message"];
  into["object_state"] = isField(record) ? 1 : 0;
  into["inven_count"] = inStock(call, Objects, numberOf(record["no"]));
  return true;
}

Outcome finish(Call& call, Json::Value& results, int64_t xp) {
  call.answer["pickup"] = reward(call, {.xp = xp});
  results["reward_xp"] = xp;
  copyCounts(call.answer["pickup"], results);
  call.answer["results"] = results;
  return Ok;
}

Outcome install(Call& call) {
  const Json::Value record = objectRecord(call, call.number("object_no"));
  Json::Value results;
  if (record.isNull() || !isForSale(call, record) || !isWithinLimits(call, record)) return refuse();
  if (!payFor(call, record, 1, results)) return refuse();
  const bool isBuiltAtOnce = numberOf(record["bIsInstallMenu"]) == 0;
  if (!putUp(call, record, isBuiltAtOnce, results)) return refuse();
  did(call, "PLACE", numberOf(record["no"]));
  return finish(call, results, isBuiltAtOnce ? numberOf(record["rewardXp"]) : 0);
}

Outcome completeInstall(Call& call) {
  const Json::Value thing = findThing(call);
  if (thing.isNull() || numberOf(thing["installed"]) != 0) return refuse();
  std::vector<Part> parts;
  for (const char* i : {"1", "2", "3"}) {
    int64_t no = numberOf(thing[std::string("reqItemNo") + i]);
    if (no >= 0) parts.push_back({no, numberOf(thing[std::string("reqItemNum") + i])});
  }
  if (!takeItems(call, parts)) return refuse();
  call.change("UPDATE things SET installed = 1 WHERE object_key = :object_key");
  Json::Value results;
  return finish(call, results, numberOf(thing["rewardXp"]));
}

// Covers the whole floor, the lawn or both walls with one design.
Outcome installAll(Call& call) {
  const Json::Value record = objectRecord(call, call.number("object_no"));
  const int64_t no = numberOf(record["no"]);
  if (!isTile(record)) return refuse();
  for (const Json::Value& thing : call.rows("SELECT * FROM placed WHERE user_id = :user_id AND type = :type",
                                            {{"type", kindOf(record)}}))
    store(call, thing);
  const std::vector<Spot> spots = tileSpots(call, record);
  const int64_t missing =
      std::max<int64_t>(0, static_cast<int64_t>(spots.size()) - inStock(call, Objects, no));
  if (missing > 0 && !isForSale(call, record)) return refuse();
  Json::Value results;
  if (!payFor(call, record, missing, results)) return refuse();
  addStock(call, Objects, no, missing - static_cast<int64_t>(spots.size()));
  results["object_list"] = Json::Value(Json::arrayValue);
  for (const Spot& spot : spots) {
    Json::Value entry;
    entry["object_no"] = no;
    entry["object_key"] = place(call, record, spot, true);
    entry["x"] = spot.x;
    entry["y"] = spot.y;
    entry["direction"] = spot.direction;
    results["object_list"].append(entry);
  }
  did(call, "PLACE", no, missing);
  results["inven_count"] = inStock(call, Objects, no);
  const Outcome done = finish(call, results, missing * numberOf(record["rewardXp"]));
  copyCounts(results, call.answer);
  return done;
}

// Buys an object that the player has seen on a visit.
Outcome buyLikeTheirs(Call& call) {
  const Json::Value record = objectRecord(call, call.number("object_no"));
  if (record.isNull() || numberOf(record["unique"]) != 0 || numberOf(record["limitedType"]) != 0 ||
      numberOf(record["bIsInstallMenu"]) != 0 || !isForSale(call, record))
    return refuse();
  Json::Value results;
  if (!payFor(call, record, 1, results)) return refuse();
  addStock(call, Objects, numberOf(record["no"]), 1);
  results["object_no"] = record["no"];
  call.answer["results"] = results;
  return Ok;
}

bool isNew(Call& call, int64_t no) {
  return call.has(
      "SELECT 1 WHERE :before < (SELECT count(*) FROM things WHERE user_id = :user_id AND object_no = :no)",
      {{"no", no}, {"before", progress(call, "PLACE", no)}});
}

Outcome takeFromStorage(Call& call) {
  const Json::Value record = objectRecord(call, call.number("object_no"));
  const int64_t no = numberOf(record["no"]);
  if (record.isNull() || !isWithinLimits(call, record)) return refuse();
  if (!addStock(call, Objects, no, -1)) return refuse();
  if (!putUp(call, record, true, call.answer)) return refuse();
  call.give(call.row(R"(
      UPDATE things SET message = (SELECT message FROM stock
        WHERE stock.user_id = things.user_id AND item_type = 0 AND item_no = object_no)
      WHERE object_key = :key RETURNING message AS object_text)",
                     {{"key", call.answer["object_key"]}}));
  if (isNew(call, no)) did(call, "PLACE", no);
  call.answer["count"] = call.answer["inven_count"];
  if (call.in.isMember("put_object_no")) {
    call.answer["put_object_no"] = call.in["put_object_no"];
    call.answer["put_count"] = inStock(call, Objects, call.number("put_object_no"));
  }
  givePopularity(call, call.answer);
  giveCounts(call, call.answer);
  return Ok;
}

bool hasSales(const Json::Value& thing) { return numberOf(thing["sales_volume"]) > 0; }

Outcome putIntoStorage(Call& call) {
  const Json::Value thing = findThing(call);
  // An unfinished thing would come out of the storage finished.
  if (thing.isNull() || numberOf(thing["no"]) == ObjectNo::Restaurant || numberOf(thing["installed"]) == 0)
    return refuse();
  if (hasSales(thing)) return refuse(SalesOnItToStore);
  store(call, thing);
  // A message board keeps its text in the storage.
  call.change(
      "UPDATE stock SET message = :text WHERE user_id = :user_id AND item_type = 0 AND item_no = :object_no",
      {{"text", thing["message"]}});
  call.answer["object_no"] = thing["object_no"];
  call.answer["count"] = inStock(call, Objects, numberOf(thing["object_no"]));
  givePopularity(call, call.answer);
  giveCounts(call, call.answer);
  return Ok;
}

Outcome sell(Call& call) {
  const Json::Value thing = findThing(call);
  int64_t no = numberOf(thing["no"]);
  if (thing.isNull() || no == ObjectNo::Restaurant || no == ObjectNo::HarvestHouse) return refuse();
  if (hasSales(thing)) return refuse(SalesOnItToSell);
  takeAway(call, thing);
  credit(call, {0, numberOf(thing["sellCostGold"])});
  call.answer["object_no"] = thing["object_no"];
  call.answer["reward_gold"] = thing["sellCostGold"];
  givePopularity(call, call.answer);
  giveCounts(call, call.answer);
  return Ok;
}

Outcome sellFromStorage(Call& call) {
  const int64_t no = call.number("object_no"), count = call.number("count");
  const Json::Value record = objectRecord(call, no);
  if (record.isNull() || no == ObjectNo::Restaurant || no == ObjectNo::HarvestHouse) return refuse();
  if (!addStock(call, Objects, no, -count)) return refuse();
  const int64_t gold = count * numberOf(record["sellCostGold"]);
  credit(call, {0, gold});
  call.answer["object_no"] = no;
  call.answer["sell_gold"] = gold;
  giveCounts(call, call.answer);
  return Ok;
}

Outcome move(Call& call) {
  const Json::Value thing = findThing(call);
  const Spot spot{call.number("new_x"), call.number("new_y"), call.number("new_direct")};
  if (thing.isNull()) return refuse();
  const int64_t under = replaced(call, thing, spot);
  if (under < 0 || !isFree(call, thing, spot, numberOf(thing["object_key"]), under)) return refuse();
  if (under > 0) store(call, findThing(call, under, call.number("put_object_no")));
  call.change(
      "UPDATE things SET x = :new_x, y = :new_y, direction = :new_direct WHERE object_key = :object_key");
  call.give(
      call.row("SELECT user_id, x, y, direction AS direct, object_key, object_no FROM things WHERE "
               "object_key = :object_key"));
  call.answer["area_type"] = thing["groupType"];
  call.answer["inven_count"] = inStock(call, Objects, call.number("put_object_no"));
  return Ok;
}

}  // namespace

std::vector<Request> placingRequests() {
  const std::vector<Field> thing = {THING_FIELDS},
                           moved = {THING_FIELDS, number("new_x"), number("new_y"), number("new_direct")},
                           put = {number("object_no"), SPOT_FIELDS};
  auto over = [](std::vector<Field> fields) {
    fields.insert(fields.end(), {number("put_object_no"), number("put_object_key", 1, INT32_MAX)});
    return fields;
  };
  return {
      {"object_install.php", Caller::Player, put, install},
      {"object_install_change.php", Caller::Player, over(put), install},
      {"complete_install.php", Caller::Player, thing, completeInstall},
      {"object_all_install.php", Caller::Player, {number("object_no")}, installAll},
      {"visit_object_install.php", Caller::Player, {number("object_no")}, buyLikeTheirs},
      {"get_inven.php", Caller::Player, put, takeFromStorage},
      {"get_inven_change.php", Caller::Player, over(put), takeFromStorage},
      {"put_inven.php", Caller::Player, thing, putIntoStorage},
      {"sell_object.php", Caller::Player, thing, sell},
      {"sell_object_inven.php",
       Caller::Player,
       {number("object_no"), number("count", 1, 100'000)},
       sellFromStorage},
      {"edit_object.php", Caller::Player, moved, move},
      {"change_object.php", Caller::Player, over(moved), move},
  };
}
