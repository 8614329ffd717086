#include "Player.h"

#include <algorithm>
#include <map>
#include <set>

#include "Classes/core/Rules.h"

int64_t playsAs(Call& call) {
  const Json::Value here = call.row(R"(
      SELECT here.user_id FROM players AS asked JOIN accounts ON accounts.account_id = asked.account_id
        JOIN players AS here ON here.account_id = accounts.account_id AND here.server_num = accounts.server_num
      WHERE asked.user_id = :user_id AND here.signed_up)");
  return here.isNull() ? call.number("user_id") : numberOf(here["user_id"]);
}

bool isSelf(Call& call, const Json::Value& other) {
  return call.has(R"(
      SELECT 1 FROM players JOIN players AS other USING (account_id)
      WHERE players.user_id = :user_id AND other.user_id = :other)",
                  {{"other", numberOf(other)}});
}

int64_t constant(Call& call, const char* name) {
  return call.count("SELECT value FROM constantT WHERE name = :name", {{"name", name}});
}

bool pay(Call& call, int64_t currency, int64_t amount) {
  const char* statement = nullptr;
  if (currency == CostType::Gold)
    statement = "UPDATE players SET gold = gold - :price WHERE user_id = :user_id AND gold >= :price";
  if (currency == CostType::Coupons)
    statement = "UPDATE players SET coupon = coupon - :price WHERE user_id = :user_id AND coupon >= :price";
  return amount >= 0 && statement && call.change(statement, {{"price", amount}}) == 1;
}

bool payFor(Call& call, const Json::Value& record, int64_t pieces, Json::Value& into) {
  const int64_t currency = numberOf(record["costType"]), cost = numberOf(record["cost"]) * pieces;
  into["gold"] = Json::Int64(currency == CostType::Gold ? cost : 0);
  into["coupon"] = Json::Int64(currency == CostType::Coupons ? cost : 0);
  return pay(call, currency, cost);
}

void credit(Call& call, const Reward& reward) {
  call.change(
      "UPDATE players SET xp = xp + :xp, gold = gold + :gold, coupon = coupon + :coupon WHERE user_id = "
      ":user_id",
      {{"xp", reward.xp}, {"gold", reward.gold}, {"coupon", reward.coupon}});
  did(call, "XP", 0, reward.xp);
}

int64_t incomeOf(Call& call, int64_t minutes, int64_t level) {
  if (level == 0) level = progress(call, "LEVEL", 0);
  int64_t gold =
      minutes * call.count("SELECT goldAMinute FROM incomeT WHERE no = :level", {{"level", level}});
  int64_t digit = 1;
  while (digit * 100 <= gold) digit *= 10;
  return gold / digit * digit;
}

Json::Value reward(Call& call, const Reward& reward) {
  credit(call, reward);
  Json::Value pickup;
  int64_t gold = 0, coupon = 0, levels = 0;
  pickup["mission_list"] = Json::Value(Json::arrayValue);
  // A level's record says how much experience ends the level, and what reaching it brings.
  for (Json::Value next; !(next = call.row(R"(
           SELECT next.*
           FROM players JOIN levelT AS now ON now.no = level JOIN levelT AS next ON next.no = level + 1
           WHERE user_id = :user_id AND xp >= now.requiredXp)"))
                              .isNull();) {
    ++levels;
    gold += numberOf(next["rewardGold"]);
    coupon += numberOf(next["rewardCoupon"]);
    call.change("UPDATE players SET level = :level WHERE user_id = :user_id", {{"level", next["no"]}});
    for (const char* mission : {"linkedMission1", "linkedMission2"}) {
      if (openMission(call, numberOf(next[mission]))) pickup["mission_list"].append(next[mission]);
    }
  }
  call.change("UPDATE players SET gold = gold + :gold, coupon = coupon + :coupon WHERE user_id = :user_id",
              {{"gold", gold}, {"coupon", coupon}});
  const Json::Value player = call.row("SELECT xp, level FROM players WHERE user_id = :user_id");
  pickup["result"] = 1;
  pickup["xp"] = player["xp"];
  pickup["level"] = player["level"];
  pickup["level_up"] = levels;
  pickup["level_up_gold"] = gold;
  pickup["level_up_coupon"] = coupon;
  givePopularity(call, pickup);
  giveCounts(call, pickup);
  return pickup;
}

void givePresent(Call& call, int64_t type, int64_t object, int64_t count) {
  if (type == GiftType::Object) addStock(call, Objects, object, count);
  credit(call, {.gold = type == GiftType::Gold ? count : 0, .coupon = type == GiftType::Coupons ? count : 0});
}

void copyCounts(const Json::Value& pickup, Json::Value& into) {
  for (const char* name : {"mission_count", "award_count", "dailymission_count", "eventmission_count",
                           "max_popular", "customer_time"})
    into[name] = pickup[name];
}

int64_t inStock(Call& call, StockKind kind, int64_t no) {
  return call.count(
      "SELECT count FROM stock WHERE user_id = :user_id AND item_type = :kind AND item_no = :no",
      {{"kind", kind}, {"no", no}});
}

bool addStock(Call& call, StockKind kind, int64_t no, int64_t change) {
  if (inStock(call, kind, no) + change < 0) return false;
  call.change(R"(INSERT INTO stock VALUES (:user_id, :kind, :no, :change, '')
                 ON CONFLICT DO UPDATE SET count = count + :change)",
              {{"kind", kind}, {"no", no}, {"change", change}});
  return true;
}

bool takeItems(Call& call, const std::vector<Part>& parts) {
  for (const Part& part : parts) {
    if (inStock(call, Items, part.no) < part.count) return false;
  }
  return std::all_of(parts.begin(), parts.end(),
                     [&](const Part& part) { return addStock(call, Items, part.no, -part.count); });
}

std::vector<Part> piecesOf(Call& call, int64_t collection, int64_t each) {
  const Json::Value record = call.row("SELECT * FROM collectionT WHERE no = :no", {{"no", collection}});
  std::vector<Part> pieces;
  if (record.isNull()) return pieces;
  for (const char* piece : {"requiredItemNo1", "requiredItemNo2", "requiredItemNo3", "requiredItemNo4"}) {
    if (numberOf(record[piece]) >= 0) pieces.push_back({numberOf(record[piece]), each});
  }
  return pieces;
}

int64_t missingPiece(Call& call, int64_t item) {
  const Json::Value collection = call.row(R"(
      SELECT no FROM collectionT
      WHERE :item IN (requiredItemNo1, requiredItemNo2, requiredItemNo3, requiredItemNo4) ORDER BY no LIMIT 1)",
                                          {{"item", item}});
  if (collection.isNull()) return item;
  std::vector<Part> pieces = piecesOf(call, numberOf(collection["no"]), 0);
  for (Part& piece : pieces) piece.count = inStock(call, Items, piece.no);
  return std::ranges::min_element(pieces, {}, &Part::count)->no;
}

void giveItemCounts(Call& call, const std::vector<Part>& parts) {
  Json::Value& list = call.answer["item_list"] = Json::Value(Json::arrayValue);
  for (const Part& part : parts) {
    Json::Value entry;
    entry["item_id"] = part.no;
    entry["item_count"] = inStock(call, Items, part.no);
    list.append(entry);
  }
}

bool addMaterial(Call& call, int64_t no, int64_t change) {
  const Json::Value material =
      call.row("SELECT type FROM growObjectT WHERE no = :no AND groupType = 2", {{"no", no}});
  if (material.isNull()) return false;
  return call.change(R"(
      UPDATE players SET material1 = material1 + iif(:type = 0, :change, 0),
        material2 = material2 + iif(:type = 1, :change, 0), material3 = material3 + iif(:type = 2, :change, 0),
        material4 = material4 + iif(:type = 3, :change, 0)
      WHERE user_id = :user_id AND CASE :type WHEN 0 THEN material1 WHEN 1 THEN material2
        WHEN 2 THEN material3 ELSE material4 END + :change >= 0)",
                     {{"type", material["type"]}, {"change", change}}) == 1;
}

int64_t roomForMaterials(Call& call) {
  return call.count(R"(
      SELECT (SELECT ifnull(sum(volume), 0) FROM placed WHERE user_id = :user_id AND installed
          AND object_no IN (SELECT no FROM fixedObjectT WHERE volume > 0))
        - material1 - material2 - material3 - material4
      FROM players WHERE user_id = :user_id)");
}

int64_t staff(Call& call, int kind) {
  return call.count(R"(
      SELECT ifnull((SELECT sum(ability) FROM placed WHERE user_id = :user_id AND type = :type), 0)
        + ifnull((SELECT sum(ability) FROM stock JOIN fixedObjectT ON no = item_no
                  WHERE user_id = :user_id AND item_type = 0 AND count > 0 AND type = :type), 0))",
                    {{"type", kind}});
}

void did(Call& call, const char* deed, int64_t target, int64_t count) {
  if (count <= 0) return;
  for (int64_t of : std::set<int64_t>{0, target, rankedTarget(call, deed)}) {
    call.change(R"(INSERT INTO deeds VALUES (:user_id, :deed, :target, :count)
                   ON CONFLICT DO UPDATE SET count = count + :count)",
                {{"deed", deed}, {"target", of}, {"count", count}});
  }
}

namespace {

const std::map<std::string, const char*> kStates = {
    {"OWN_NO", R"(
        SELECT (SELECT count(*) FROM things WHERE user_id = :user_id AND object_no = :target AND installed)
          + ifnull((SELECT count FROM stock WHERE user_id = :user_id AND item_type = 0 AND item_no = :target), 0) AS n)"},
    {"OWN_TYPE", R"(
        SELECT (SELECT count(*) FROM placed WHERE user_id = :user_id AND type = :target AND installed)
          + (SELECT ifnull(sum(count), 0) FROM stock JOIN fixedObjectT ON no = item_no
             WHERE user_id = :user_id AND item_type = 0 AND type = :target) AS n)"},
    // Ground tiles (type 20) and fences (type 21) do not count.
    {"OWN_FARM", R"(
        SELECT count(*) AS n FROM placed WHERE user_id = :user_id AND groupType = 0 AND type NOT IN (20, 21))"},
    {"OWN_SIZE", R"(
        SELECT count(*) AS n FROM expandT JOIN players ON user_id = :user_id
        WHERE no = :target AND expandT.level <= iif(type = 0, farm_level, store_level))"},
    {"LEVEL", "SELECT level AS n FROM players WHERE user_id = :user_id"},
    {"FRIEND", "SELECT count(*) AS n FROM friends WHERE user_id = :user_id"},
    {"POPULARITY", R"(
        SELECT ifnull((SELECT basePopular FROM levelT WHERE no = level), 0)
          + (SELECT ifnull(sum(popularity), 0) FROM placed WHERE user_id = :user_id AND installed) AS n
        FROM players WHERE user_id = :user_id)"},
};

}  // namespace

bool isState(const std::string& goal) { return kStates.count(goal) > 0; }

int64_t progress(Call& call, const std::string& goal, int64_t target) {
  const auto state = kStates.find(goal);
  if (state != kStates.end()) return call.count(state->second, {{"target", target}});
  return call.count("SELECT count FROM deeds WHERE user_id = :user_id AND deed = :deed AND target = :target",
                    {{"deed", goal}, {"target", target}});
}

namespace {
constexpr int64_t kWeek = 7 * kDay, kFirstMonday = 4 * kDay;
}
int64_t dayNumber(Call& call) { return rules::dayNumber(call.number("now")); }
int64_t weekNumber(Call& call) { return (rules::wallTime(call.number("now")) - kFirstMonday) / kWeek; }
int64_t startOfWeek(Call& call) {
  const int64_t now = call.number("now");
  return now - (rules::wallTime(now) - kFirstMonday) % kWeek;
}

void givePopularity(Call& call, Json::Value& into) {
  const int64_t popular = progress(call, "POPULARITY", 0);
  into["max_popular"] = popular;
  into["customer_time"] =
      call.row("SELECT seconds FROM guestIntervalT WHERE no <= :popular ORDER BY no DESC LIMIT 1",
               {{"popular", popular}})["seconds"];
}

int64_t draw(Call& call, int64_t end) {
  const int64_t drawn =
      call.count("UPDATE players SET luck = luck + 1 WHERE user_id = :user_id RETURNING luck");
  // Mixes the bits of the player's number and of `drawn` into a number that looks random.
  uint64_t value = static_cast<uint64_t>(call.number("user_id")) << 32 | static_cast<uint64_t>(drawn);
  value = (value + 0x9e3779b97f4a7c15) * 0xbf58476d1ce4e5b9;
  value = (value ^ value >> 27) * 0x94d049bb133111eb;
  return end > 0 ? static_cast<int64_t>((value ^ value >> 31) % static_cast<uint64_t>(end)) : 0;
}

const Json::Value& anyOf(Call& call, const Json::Value& list) {
  return list[static_cast<int>(draw(call, list.size()))];
}
