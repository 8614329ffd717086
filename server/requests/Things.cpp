#include "Things.h"

#include "Classes/core/Rules.h"
#include "Player.h"
#include "Restaurant.h"

Json::Value objectRecord(Call& call, int64_t no) {
  return call.row("SELECT * FROM fixedObjectT WHERE no = :no", {{"no", no}});
}

Json::Value findThing(Call& call, int64_t key, int64_t no) {
  return call.row("SELECT * FROM placed WHERE user_id = :user_id AND object_key = :key AND object_no = :no",
                  {{"key", key}, {"no", no}});
}

Json::Value findThing(Call& call) {
  return findThing(call, call.number("object_key"), call.number("object_no"));
}

namespace {

enum Layer { Floor = 1, Wall, WallDecoration, Field };

Json::Value areaFor(Call& call, const Json::Value& record) {
  return call.row(R"(
      SELECT width, height FROM players JOIN expandT ON type = :area
        AND expandT.level = iif(type = 0, farm_level, store_level)
      WHERE user_id = :user_id ORDER BY no DESC LIMIT 1)",
                  {{"area", record["groupType"]}});
}

bool isInside(Call& call, const Json::Value& record, const Spot& spot) {
  const Json::Value area = areaFor(call, record);
  const int64_t width = numberOf(record["width"]), height = numberOf(record["height"]);
  if (spot.direction < 0 || spot.direction >= numberOf(record["directionCount"])) return false;
  if (spot.x < width - 1 || spot.y < height - 1) return false;
  if (spot.x >= numberOf(area["width"]) || spot.y >= numberOf(area["height"])) return false;
  if (kindOf(record) == ObjectKind::FishingPlace) return spot.y < height;  // only at the water's edge
  int64_t layer = numberOf(record["fixedType"]);
  if (layer != Wall && layer != WallDecoration) return true;
  return spot.direction == 0 ? spot.y == height - 1 : spot.x == width - 1;
}

}  // namespace

bool isFree(Call& call, const Json::Value& record, const Spot& spot, int64_t leaving, int64_t alsoLeaving) {
  if (!isInside(call, record, spot)) return false;
  return !call.has(R"(
      SELECT 1 FROM placed
      WHERE user_id = :user_id AND groupType = :area AND fixedType = :layer
        AND (fixedType IN (1, 4) OR direction = :direction)  -- things on the other wall do not count
        AND x > :x - :width AND x - width < :x AND y > :y - :height AND y - height < :y
        AND object_key NOT IN (:leaving, :also))",
                   {{"area", record["groupType"]},
                    {"layer", record["fixedType"]},
                    {"width", record["width"]},
                    {"height", record["height"]},
                    {"x", spot.x},
                    {"y", spot.y},
                    {"direction", spot.direction},
                    {"leaving", leaving},
                    {"also", alsoLeaving}});
}

std::vector<Spot> tileSpots(Call& call, const Json::Value& record) {
  const Json::Value area = areaFor(call, record);
  const int64_t width = numberOf(record["width"]), height = numberOf(record["height"]);
  std::vector<Spot> spots;
  if (width < 1 || height < 1) return spots;
  const bool isWall = numberOf(record["fixedType"]) == Wall;
  for (int64_t y = height - 1; y < numberOf(area["height"]); y += height) {
    for (int64_t x = width - 1; x < numberOf(area["width"]); x += width) {
      if (!isWall || y == height - 1) spots.push_back({x, y, 0});
      if (isWall && x == width - 1) spots.push_back({x, y, 1});
    }
  }
  return spots;
}

int64_t place(Call& call, const Json::Value& record, const Spot& spot, bool installed) {
  call.change(R"(
      INSERT INTO things (user_id, object_no, x, y, direction, installed, present_time)
      VALUES (:user_id, :no, :x, :y, :direction, :installed, :now))",
              {{"no", record["no"]},
               {"x", spot.x},
               {"y", spot.y},
               {"direction", spot.direction},
               {"installed", installed ? 1 : 0}});
  int64_t key = call.db.lastKey();
  if (numberOf(record["touchRewardNo"]) > 0)
    call.change("UPDATE players SET bonus_time = :now WHERE user_id = :user_id");
  if (isField(record)) grow(call, findThing(call, key, numberOf(record["no"])), call.number("now"));
  return key;
}

void grow(Call& call, const Json::Value& field, int64_t start) {
  const int64_t time =
      rules::growingTime(numberOf(field["materialOutput"]), numberOf(field["materialProduceTime"]));
  call.change("UPDATE things SET start_time = :start, end_time = :end WHERE object_key = :key",
              {{"key", field["object_key"]}, {"start", start}, {"end", start + time}});
}

TableLimit cookTables(Call& call) {
  const Json::Value tables = call.row(R"(
      SELECT (SELECT count(*) FROM placed WHERE user_id = :user_id AND is_cook_table(type)) AS count, cookTableLimitNum
      FROM players JOIN expandT ON type = 1 AND expandT.level = store_level WHERE user_id = :user_id)");
  return {numberOf(tables["count"]), numberOf(tables["cookTableLimitNum"]), staff(call, ObjectKind::Chef)};
}

TableLimit keepTables(Call& call) {
  const Json::Value tables = call.row(R"(
      SELECT (SELECT count(*) FROM placed WHERE user_id = :user_id AND is_keep_table(type)) AS count, keepTableLimitNum
      FROM popularT WHERE no <= :popularity ORDER BY no DESC LIMIT 1)",
                                      {{"popularity", progress(call, "POPULARITY", 0)}});
  return {numberOf(tables["count"]), numberOf(tables["keepTableLimitNum"]), staff(call, ObjectKind::Manager)};
}

void sendHome(Call& call, int64_t key) {
  payCrews(call);
  call.change(R"(
      INSERT INTO news (user_id, kind, other_id, nickname, object_no, time)
      SELECT helper_id, :sent_home, owner_id, nickname, object_no, :now
      FROM helps JOIN players ON user_id = owner_id WHERE kind = 1 AND object_key = :key)",
              {{"key", key}, {"sent_home", CrewSentHome}});
  call.change("DELETE FROM helps WHERE object_key = :key", {{"key", key}});
}

void takeAway(Call& call, const Json::Value& thing) {
  sendHome(call, numberOf(thing["object_key"]));
  call.change("DELETE FROM things WHERE object_key = :key", {{"key", thing["object_key"]}});
}
