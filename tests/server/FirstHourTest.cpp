// The first hour of somebody who plays without hurry: there must always be something to do and to look
// forward to.
#include <cmath>
#include <map>

#include "PlayTest.h"
#include "server/Database.h"

namespace {

class FirstHour : public PlayTest {
 protected:
  void SetUp() override {
    PlayTest::SetUp();
    ASSERT_TRUE(db.open(options.dataDirectory / "server.db"));
    ASSERT_TRUE(db.attachContent(options.contentDirectory));
    start = now;
  }

  Json::Value rows(const char* sql, int64_t value = 0) {
    Json::Value values;
    values["id"] = number(player["user_id"]);
    values["now"] = Json::Int64(now);
    values["value"] = Json::Int64(value);
    return db.rows(sql, values);
  }
  int64_t one(const char* sql, int64_t value = 0) {
    const Json::Value all = rows(sql, value);
    return all.empty() ? 0 : all[0]["n"].asInt64();
  }
  static std::string name(const Json::Value& thing) {
    return "{'object_key':" + thing["object_key"].asString() +
           ",'object_no':" + thing["object_no"].asString() + "}";
  }

  // Something worth telling has happened.
  void note(const std::string& what) {
    const double minute = static_cast<double>(now - start) / 60;
    longest = std::max(longest, minute - lastNews);
    if (std::getenv("SHOW"))
      std::printf("%5.1f min  level %d  %5d gold  %s\n", minute,
                  int(one("SELECT level AS n FROM players WHERE user_id = :id")),
                  int(one("SELECT gold AS n FROM players WHERE user_id = :id")), what.c_str());
    lastNews = minute;
    when.emplace(what, minute);
  }

  bool does(int seconds, const std::string& endpoint, const std::string& fields) {
    now += seconds;
    const Json::Value answer = send(endpoint, fields);
    const int64_t level = one("SELECT level AS n FROM players WHERE user_id = :id");
    if (level > lastLevel) note("level " + std::to_string(lastLevel = level));
    return answer["result"] == "1";
  }

  // Where it fits, or false.
  bool buys(int64_t no) {
    const Json::Value record = rows("SELECT * FROM fixedObjectT WHERE no = :value", no)[0];
    const int64_t area = record["groupType"].asInt64(), width = record["width"].asInt64(),
                  height = record["height"].asInt64();
    if (one("SELECT gold AS n FROM players WHERE user_id = :id") < record["cost"].asInt64() ||
        record["costType"] != 0)
      return false;
    const int64_t side = one(area == 0 ? "SELECT width AS n FROM expandT JOIN players ON type = 0 AND "
                                         "expandT.level = farm_level WHERE user_id = :id"
                                       : "SELECT width AS n FROM expandT JOIN players ON type = 1 AND "
                                         "expandT.level = store_level WHERE user_id = :id");
    std::vector<std::vector<bool>> taken(64, std::vector<bool>(64));
    for (const Json::Value& thing :
         rows("SELECT * FROM placed WHERE user_id = :id AND groupType = :value AND fixedType = 4", area)) {
      for (int64_t i = 0; i < thing["width"].asInt64(); ++i) {
        for (int64_t j = 0; j < thing["height"].asInt64(); ++j)
          taken[size_t(thing["x"].asInt64() - i)][size_t(thing["y"].asInt64() - j)] = true;
      }
    }
    // A way stays free in the restaurant.
    for (int64_t x = width - 1; x < side; x += area + 1) {
      for (int64_t y = height - 1; y < side - 3 * area; y += area + 1) {
        bool isFree = true;
        for (int64_t i = 0; i < width; ++i) {
          for (int64_t j = 0; j < height; ++j) isFree &= !taken[size_t(x - i)][size_t(y - j)];
        }
        if (isFree && does(12, "object_install.php", spot(int(no), int(area), int(x), int(y)))) {
          note("buys " + std::to_string(no));
          return true;
        }
        if (isFree) return area == 0 && no != 80000 && buys(80000);  // too much dirt for it
      }
    }
    return false;
  }

  bool cares() {
    for (const Json::Value& thing : rows(
             "SELECT * FROM placed WHERE user_id = :id AND end_time BETWEEN 1 AND :now ORDER BY type DESC")) {
      const bool isField = thing["type"].asInt() <= 4;
      if (!isField && one("SELECT count(*) AS n FROM placed WHERE user_id = :id AND type = 12 AND goods_no "
                          "IN (0, :value)",
                          thing["foodNo1"].asInt64()) == 0) {
        if (buys(120000)) return true;
        continue;
      }
      if (does(4, isField ? "harvest_material.php" : "harvest_food.php", name(thing))) {
        if (when.size() < 3) note(isField ? "first harvest" : "first dish");
        return true;
      }
    }
    // A full barn: what there is most of goes to the market.
    if (one("SELECT material1 + material2 + material3 + material4 >= (SELECT sum(volume) FROM placed WHERE "
            "user_id = "
            ":id AND installed) AS n FROM players WHERE user_id = :id") == 1) {
      const Json::Value barn =
          rows("SELECT material1, material2, material3, material4 FROM players WHERE user_id = :id")[0];
      int most = 1;
      for (int i = 2; i <= 4; ++i) {
        if (barn["material" + std::to_string(i)].asInt64() >
            barn["material" + std::to_string(most)].asInt64())
          most = i;
      }
      if (does(8, "sell_material.php", "{'material_id':" + std::to_string(100 + most) + ",'sell_count':20}"))
        return true;
    }
    for (const Json::Value& stove : rows("SELECT * FROM placed WHERE user_id = :id AND type IN (9, 10, 11) "
                                         "AND end_time = 0 ORDER BY foodRewardXp1 DESC")) {
      if (does(5, "start_cook.php", name(stove))) return true;
    }
    for (const Json::Value& shelf : rows("SELECT * FROM placed WHERE user_id = :id AND sales_volume >= 5 OR "
                                         "(user_id = :id AND sales_volume > 0 AND goods_count = 0)")) {
      if (does(4, "sales_settlement.php",
               name(shelf).substr(0, name(shelf).size() - 1) +
                   ",'food_id':201,'food_count':0,'tip_count':0}")) {
        if (!when.count("first sale")) note("first sale");
        return true;
      }
    }
    return false;
  }

  bool followsMissions() {
    const Json::Value news = send("get_notify.php");
    if (number(news["mission_count"]) > 0 && does(8, "get_complete_mission.php", "{}")) {
      note("mission " +
           std::to_string(one("SELECT count(*) AS n FROM missions WHERE user_id = :id AND state = 3")) +
           " done");
      return true;
    }
    if (number(news["award_count"]) > 0 && does(6, "get_complete_award.php", "{}")) {
      note("award " + std::to_string(one("SELECT sum(level) AS n FROM awards WHERE user_id = :id")));
      return true;
    }
    for (const Json::Value& task :
         rows("SELECT no FROM tasks WHERE user_id = :id AND kind = 0 AND state < 2")) {
      if (number(news["dailymission_count"]) > 0 &&
          does(3, "get_dailymission_subreward.php", "{'no':" + task["no"].asString() + "}")) {
        note("task " + task["no"].asString());
        return true;
      }
    }
    for (const Json::Value& mission : rows("SELECT * FROM missions JOIN missionGoalT ON no = mission_no "
                                           "WHERE user_id = :id AND state < 2 ORDER BY no")) {
      const std::string goal = mission["goal"].asString();
      const int64_t target = mission["target"].asInt64();
      if (mission["state"] == 0)
        return does(15, "start_mission.php", "{'mission_no':" + mission["no"].asString() + "}");
      const Json::Value begun =
          rows("SELECT * FROM things WHERE user_id = :id AND object_no = :value AND installed = 0", target);
      if (!begun.empty() && does(6, "complete_install.php", name(begun[0]))) return true;
      if (goal == "OWN_NO" && begun.empty() && buys(target)) return true;
      if (goal == "OWN_TYPE" &&
          buys(one("SELECT no AS n FROM fixedObjectT WHERE type = :value ORDER BY cost LIMIT 1", target)))
        return true;
      if (goal == "SELL_MATERIAL" && does(10, "sell_material.php", "{'material_id':102,'sell_count':4}"))
        return true;
      const int64_t area = goal == "EXPAND_FARM" ? 0 : goal == "EXPAND_STORE" ? 1 : -1;
      if (area >= 0 &&
          does(10, "buy_expand.php",
               "{'expand_id':" + std::to_string((area + 1) * 100 + mission["goalCount"].asInt64()) + "}")) {
        note("expands " + std::to_string(area));
        return true;
      }
    }
    return false;
  }

  // A better stove takes the place of the old one.
  bool upgrades() {
    for (int64_t type : {9, 10, 11}) {
      const Json::Value better = rows(R"(
          SELECT no, old.object_key, old.object_no FROM fixedObjectT JOIN (
            SELECT object_key, object_no, foodRewardXp1 AS xp FROM placed WHERE user_id = :id AND type = :value AND end_time = 0
            ORDER BY xp LIMIT 1) AS old
          WHERE type = :value AND foodRewardXp1 > xp AND enabledLevel <= (SELECT level FROM players WHERE user_id = :id)
            AND cost < (SELECT gold FROM players WHERE user_id = :id) ORDER BY cost LIMIT 1)",
                                      type);
      if (!better.empty() && does(8, "sell_object.php", name(better[0])))
        return buys(better[0]["no"].asInt64());
    }
    return false;
  }

  // A stove that stands still needs another field, and a dirty farm something green.
  bool growsMore() {
    const Json::Value missing = rows(R"(
        SELECT field.no FROM placed AS stove JOIN growObjectT AS food ON food.no = stove.foodNo1 JOIN players USING (user_id)
        JOIN fixedObjectT AS field ON field.type <= 4 AND field.costType = 0 AND field.enabledLevel <= level AND field.cost <= gold
        WHERE user_id = :id AND stove.type IN (9, 10, 11) AND end_time = 0
          AND ((field.type = 1 AND material1 < requiredMaterialNum_1 * stove.foodOutput1)
            OR (field.type = 2 AND material2 < requiredMaterialNum_2 * stove.foodOutput1)
            OR (field.type = 3 AND material3 < requiredMaterialNum_3 * stove.foodOutput1))
        ORDER BY field.cost DESC LIMIT 1)");
    if (missing.empty()) return false;
    return buys(missing[0]["no"].asInt64()) || buys(80010);
  }

  // What is not saved for the next mission goes into the kitchen, the fields, or more green.
  bool spends() {
    const int64_t gold = one("SELECT gold AS n FROM players WHERE user_id = :id");
    for (const Json::Value& ware : rows(R"(
             SELECT no FROM fixedObjectT WHERE type IN (1, 2, 3, 8, 9, 10, 11, 12) AND costType = 0 AND isDelete = 0
               AND enabledLevel <= (SELECT level FROM players WHERE user_id = :id)
               AND cost < :value / 3 AND no NOT IN (SELECT object_no FROM things WHERE user_id = :id) ORDER BY cost DESC)",
                                        gold)) {
      if (buys(ware["no"].asInt64())) return true;
    }
    return false;
  }

  Database db;
  int64_t start = 0, lastLevel = 1;
  double lastNews = 0, longest = 0;
  std::map<std::string, double> when;  // minute of the first time
};

TEST_F(FirstHour, IsFullOfThingsToLookForwardTo) {
  int64_t visit = now;
  int turn = 0;
  const char* hours = std::getenv("HOURS");
  while (now < start + 60 * 60 * (hours ? std::atoi(hours) : 1)) {
    if (now >= visit + 30) {  // guests come and buy, as they do while the game is open
      visit = now;
      Json::Value request = player;
      request["from"] = 2;
      ask("login.php", request);
    }
    const bool looksAtMissions = ++turn % 3 == 0;
    if (!(looksAtMissions && followsMissions()) && !cares() && !followsMissions() && !upgrades() && !spends())
      now += 5;
    if (turn % 10 == 0) upgrades();
    if (turn % 25 == 0) growsMore();
  }
  EXPECT_LT(when["first harvest"], 1);
  EXPECT_LT(when["first sale"], 4);
  EXPECT_LT(when["level 2"], 5);
  EXPECT_GE(lastLevel, 6);
  EXPECT_LT(longest, 15);
}

}  // namespace
