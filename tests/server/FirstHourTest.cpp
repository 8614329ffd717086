// Plays the first hour of an unhurried player: there must always be something to do and to look forward to.
#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>

#include "PlayTest.h"

namespace {

class FirstHour : public PlayTest {
 protected:
  void SetUp() override {
    PlayTest::SetUp();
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

  // Notes an event that a player would enjoy.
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

  virtual void hears(const std::string&, const Json::Value&) {}

  bool does(int seconds, const std::string& endpoint, const std::string& fields) {
    now += seconds;
    const Json::Value answer = send(endpoint, fields);
    hears(endpoint, answer);
    const int64_t level = one("SELECT level AS n FROM players WHERE user_id = :id");
    if (level > lastLevel) note("level " + std::to_string(lastLevel = level));
    return answer["result"] == "1";
  }

  bool buys(int64_t no) {
    const Json::Value record = rows("SELECT * FROM fixedObjectT WHERE no = :value", no)[0];
    const int64_t area = record["groupType"].asInt64(), width = record["width"].asInt64(),
                  height = record["height"].asInt64();
    if (record.isNull() || one("SELECT iif(:value = 0, gold, coupon) AS n FROM players WHERE user_id = :id",
                               record["costType"].asInt64()) < record["cost"].asInt64())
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
      for (int64_t i = 0; thing["type"] == 13 && i < 25; ++i)  // a counter needs room for the guests' queue
        taken[size_t(std::max<int64_t>(0, thing["x"].asInt64() - 2 + i % 5))]
             [size_t(std::max<int64_t>(0, thing["y"].asInt64() - 2 + i / 5))] = true;
    }
    // In the restaurant, keeps a way free between the things.
    const int64_t step = area == 0 ? 1 : 3;
    const int64_t end = record["type"] == 4 ? height : side - 3 * area;  // fishing places stand at the edge
    for (int64_t x = width - 1; x < side; x += step) {
      for (int64_t y = height - 1; y < end; y += step) {
        bool isFree = true;
        for (int64_t i = 0; i < width; ++i) {
          for (int64_t j = 0; j < height; ++j) isFree &= !taken[size_t(x - i)][size_t(y - j)];
        }
        if (isFree && does(12, "object_install.php", spot(int(no), int(area), int(x), int(y)))) {
          note("buys " + std::to_string(no));
          for (const Json::Value& begun :
               rows("SELECT * FROM things WHERE user_id = :id AND object_no = :value AND installed = 0", no))
            does(6, "complete_install.php", name(begun));
          return true;
        }
        // The server has refused a free place, maybe because the farm is too dirty: plants a tree.
        if (isFree) return area == 0 && no != 80000 && buys(80000);
      }
    }
    return false;
  }

  bool cares() { return cooks() || harvests(); }

  bool cooks() {
    for (const Json::Value& stove :
         rows("SELECT * FROM placed WHERE user_id = :id AND type IN (9, 10, 11) AND "
              "end_time BETWEEN 1 AND :now ORDER BY type DESC")) {
      if (one("SELECT count(*) AS n FROM placed WHERE user_id = :id AND type = 12 AND goods_no IN (0, "
              ":value)",
              stove["foodNo1"].asInt64()) == 0) {
        if (buys(120000)) return true;
      } else if (does(4, "harvest_food.php", name(stove))) {
        if (when.size() < 3) note("first dish");
        return true;
      }
    }
    for (const Json::Value& stove : rows(R"(  -- stoves with enough materials for their dish
             SELECT placed.* FROM placed JOIN players USING (user_id) JOIN growObjectT AS food ON food.no = foodNo1
             WHERE user_id = :id AND placed.type IN (9, 10, 11) AND end_time = 0
               AND material1 >= requiredMaterialNum_1 * foodOutput1 AND material2 >= requiredMaterialNum_2 * foodOutput1
               AND material3 >= requiredMaterialNum_3 * foodOutput1 AND material4 >= requiredMaterialNum_4 * foodOutput1
             ORDER BY foodRewardXp1 DESC)")) {
      // Buys a stove that a mission asks for. If that fails, sells `stove` and tries again.
      const int64_t wanted = one(R"(
          SELECT fixedObjectT.no AS n FROM missions JOIN missionGoalT ON missionGoalT.no = mission_no
            JOIN fixedObjectT ON goal = 'COOK' AND foodNo1 = target OR goal = 'OWN_NO' AND fixedObjectT.no = target
            JOIN players USING (user_id)
          WHERE user_id = :id AND state < 2 AND type IN (9, 10, 11) AND enabledLevel <= level AND cost <= gold
            AND fixedObjectT.no NOT IN (SELECT object_no FROM things WHERE user_id = :id) LIMIT 1)");
      if (wanted > 0 && !buys(wanted)) return does(8, "sell_object.php", name(stove)) && buys(wanted);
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

  bool harvests() {
    for (const Json::Value& field : rows(R"(
             SELECT placed.* FROM placed JOIN players USING (user_id)
             WHERE user_id = :id AND type <= 4 AND end_time <= :now
             ORDER BY CASE type WHEN 1 THEN material1 WHEN 2 THEN material2 WHEN 3 THEN material3 ELSE material4 END)")) {
      if (does(4, "harvest_material.php", name(field))) {
        if (when.size() < 3) note("first harvest");
        return true;
      }
    }
    // When the barn is full, buys another barn, or sells the material that there is most of.
    if (one("SELECT material1 + material2 + material3 + material4 >= (SELECT sum(volume) FROM placed WHERE "
            "user_id = "
            ":id AND installed) AS n FROM players WHERE user_id = :id") == 0)
      return false;
    if (buys(one("SELECT no AS n FROM fixedObjectT JOIN players ON user_id = :id WHERE type = 5 AND "
                 "enabledLevel <= "
                 "level AND cost < gold ORDER BY cost DESC LIMIT 1")))
      return true;
    const Json::Value barn =
        rows("SELECT material1, material2, material3, material4 FROM players WHERE user_id = :id")[0];
    int most = 1;
    for (int i = 2; i <= 4; ++i) {
      if (barn["material" + std::to_string(i)].asInt64() > barn["material" + std::to_string(most)].asInt64())
        most = i;
    }
    return does(8, "sell_material.php", "{'material_id':" + std::to_string(100 + most) + ",'sell_count':20}");
  }

  // Makes room on the farm: sells the wooden jetty if `no` is a fishing place, else a small barn.
  bool makesRoomFor(int64_t no) {
    if (one("SELECT count(*) AS n FROM fixedObjectT JOIN players ON user_id = :id WHERE no = :value AND "
            "groupType = 0 AND width = 4 AND enabledLevel <= level AND cost <= gold",
            no) == 0)
      return false;
    const Json::Value small = rows(
        "SELECT things.* FROM things JOIN fixedObjectT ON no = :value "
        "WHERE user_id = :id AND object_no = iif(type = 4, 40000, 50000) LIMIT 1",
        no);
    return !small.empty() && does(8, "sell_object.php", name(small[0]));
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
         rows("SELECT no FROM tasks WHERE user_id = :id AND kind = 0 AND state < 2 AND period = "
              "(SELECT max(period) FROM tasks WHERE user_id = :id AND kind = 0)")) {
      if (number(news["dailymission_count"]) > 0 &&
          does(3, "get_dailymission_subreward.php", "{'no':" + task["no"].asString() + "}")) {
        note("task " + task["no"].asString());
        return true;
      }
    }
    for (const Json::Value& mission : rows("SELECT * FROM missions JOIN missionGoalT ON no = mission_no "
                                           "WHERE user_id = :id AND state < 2 ORDER BY state, no")) {
      const std::string goal = mission["goal"].asString();
      const int64_t target = mission["target"].asInt64();
      if (mission["state"] == 0)
        return does(15, "start_mission.php", "{'mission_no':" + mission["no"].asString() + "}");
      const Json::Value begun =
          rows("SELECT * FROM things WHERE user_id = :id AND object_no = :value AND installed = 0", target);
      if (!begun.empty() && does(6, "complete_install.php", name(begun[0]))) return true;
      if (goal == "OWN_NO" && begun.empty() && (buys(target) || (makesRoomFor(target) && buys(target))))
        return true;
      if (goal == "OWN_TYPE" &&
          buys(one("SELECT no AS n FROM fixedObjectT WHERE type = :value ORDER BY cost LIMIT 1", target)))
        return true;
      if (goal == "BATCH" && does(10, "batch_harvest.php", "{}")) return true;
      if (goal == "FISH" && does(10, "play_bingo.php",
                                 "{'board_no':" + send("start_bingo.php")["board_no"].asString() +
                                     ",'ball_color':0,'ball_number':0,'cost_type':2}"))
        return true;
      if (goal == "EGG" && does(15, "play_gacha.php", "{'cost_type':2}")) return true;
      if (goal == "PLACE" && (buys(80010) || buys(190000))) return true;
      if (goal == "POPULARITY" &&
          buys(one("SELECT no AS n FROM fixedObjectT JOIN players ON user_id = :id WHERE type = 19 AND "
                   "costType = 0 AND limitedType = 0 AND enabledLevel <= level AND cost <= gold AND "
                   "popularity > :value / 4 AND no NOT IN (SELECT object_no FROM things WHERE user_id = :id) "
                   "ORDER BY cost LIMIT 1",
                   mission["goalCount"].asInt64())))
        return true;
      if (goal == "SELL_MATERIAL" && does(10, "sell_material.php", "{'material_id':102,'sell_count':4}"))
        return true;
      const int64_t area = goal == "OWN_SIZE" ? target / 100 - 1 : -1;
      const int64_t size = one(
          "SELECT expandT.no AS n FROM expandT JOIN players ON user_id = :id WHERE type = :value AND "
          "enabledLevel "
          "<= players.level AND cost <= gold AND expandT.level = iif(type = 0, farm_level, store_level) + 1",
          area);
      if (size > 0 && does(10, "buy_expand.php", "{'expand_id':" + std::to_string(size) + "}")) {
        note("expands " + std::to_string(area));
        return true;
      }
    }
    return false;
  }

  bool upgrades() {
    for (int64_t type : {9, 10, 11}) {
      const Json::Value better = rows(R"(
          SELECT no, old.object_key, old.object_no FROM fixedObjectT JOIN (
            SELECT object_key, object_no, foodRewardXp1 AS xp FROM placed WHERE user_id = :id AND type = :value AND end_time = 0
            ORDER BY xp LIMIT 1) AS old
          WHERE type = :value AND foodRewardXp1 > xp AND foodProduceTime1 <= 3600 AND enabledLevel <= (SELECT level FROM players WHERE user_id = :id)
            AND cost < (SELECT gold FROM players WHERE user_id = :id) ORDER BY cost LIMIT 1)",
                                      type);
      if (!better.empty() && does(8, "sell_object.php", name(better[0])))
        return buys(better[0]["no"].asInt64());
    }
    return false;
  }

  // Buys a field for a stove that lacks ingredients. If that fails and the farm is dirty, buys flowers.
  bool growsMore() {
    const Json::Value missing = rows(R"(
        SELECT field.no FROM placed AS stove JOIN growObjectT AS food ON food.no = stove.foodNo1 JOIN players USING (user_id)
        JOIN fixedObjectT AS field ON field.type <= 4 AND field.costType = 0 AND field.enabledLevel <= level AND field.cost <= gold
        WHERE user_id = :id AND stove.type IN (9, 10, 11) AND end_time = 0
          AND ((field.type = 1 AND material1 < requiredMaterialNum_1 * stove.foodOutput1)
            OR (field.type = 2 AND material2 < requiredMaterialNum_2 * stove.foodOutput1)
            OR (field.type = 3 AND material3 < requiredMaterialNum_3 * stove.foodOutput1)
            OR (field.type = 4 AND material4 < requiredMaterialNum_4 * stove.foodOutput1))
        ORDER BY field.cost DESC LIMIT 1)");
    if (missing.empty()) return false;
    const bool isDirty = one("SELECT sum(pollution) + 25 > sum(purify) AS n FROM placed WHERE user_id = :id "
                             "AND groupType = 0") != 0;
    return buys(missing[0]["no"].asInt64()) || (isDirty && buys(80010));
  }

  // Buys something that the player does not own yet.
  virtual bool spends() {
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

  // What players do only after the first hour: see `TwoWeeks`.
  virtual bool looksAround() { return false; }

  void plays(int64_t seconds) {
    const int64_t end = now + seconds;
    int64_t visit = now;
    int turn = 0;
    while (now < end) {
      if (now >= visit + 30) {  // the server calculates at each login what guests have bought
        visit = now;
        Json::Value request = player;
        request["from"] = 2;
        ask("login.php", request);
      }
      const bool looksAtMissions = ++turn % 3 == 0;
      if (!(looksAtMissions && followsMissions()) && !looksAround() && !cares() && !followsMissions() &&
          !upgrades() && !spends())
        now += 5;
      if (turn % 10 == 0) upgrades();
      if (turn % 25 == 0) growsMore();
    }
  }

  int64_t start = 0, lastLevel = 1;
  double lastNews = 0, longest = 0;
  std::map<std::string, double> when;  // the minute in which each event first happened
};

TEST_F(FirstHour, IsFullOfThingsToLookForwardTo) {
  const char* hours = std::getenv("HOURS");
  plays(60 * 60 * (hours ? std::atoi(hours) : 1));
  EXPECT_LT(when["first harvest"], 1);
  EXPECT_LT(when["first sale"], 4);
  EXPECT_LT(when["level 2"], 5);
  EXPECT_GE(lastLevel, 6);
  EXPECT_LT(longest, 15);
}

// Prints how the game goes for two weeks. content/README.md tells how to run it.
class TwoWeeks : public FirstHour {
 protected:
  struct Ledger {
    int64_t seconds = 0;
    std::map<std::string, int64_t> earned;
  };

  void SetUp() override {
    now = kMondayMorning + setting("WEEK", 0) * 7 * 24 * kHour;
    FirstHour::SetUp();
  }

  int64_t purse() { return one("SELECT gold AS n FROM players WHERE user_id = :id"); }

  void hears(const std::string& endpoint, const Json::Value& answer) override {
    const int64_t gold = purse();
    Ledger& page = ledger[lastLevel];
    if (gold > lastGold) page.earned[endpoint] += gold - lastGold;
    lastGold = gold;
    page.seconds += std::clamp<int64_t>(now - lastMoment, 0, 60);
    lastMoment = now;
    const int64_t coupons = one("SELECT coupon AS n FROM players WHERE user_id = :id");
    if (coupons > lastCoupons) page.earned["coupons"] += coupons - lastCoupons;
    lastCoupons = coupons;
    if (endpoint == "start_mission.php") {
      const std::string no = last["mission_no"].asString();
      const Json::Value state = send("get_mission_info.php", "{'mission_no':" + no + "}");
      today.push_back("mission " + no + (number(state["state"]) == 2 ? " opens FULFILLED" : " opens"));
    }
    if (endpoint == "get_complete_mission.php" && number(answer["result"]) == Ok)
      today.push_back("mission " + answer["mission_no"].asString() + " closes");
  }

  // Returns the gold that is left when the cheapest thing that a mission asks for is paid.
  int64_t spare() {
    return purse() -
           one(R"(SELECT ifnull(min(cost), 0) AS n FROM missions JOIN missionGoalT ON missionGoalT.no = mission_no
        JOIN fixedObjectT ON goal = 'COOK' AND foodNo1 = target OR goal = 'OWN_NO' AND fixedObjectT.no = target
        JOIN players USING (user_id)
        WHERE user_id = :id AND state < 2 AND costType = 0 AND enabledLevel <= level + 1
          AND fixedObjectT.no NOT IN (SELECT object_no FROM things WHERE user_id = :id))");
  }

  bool looksAround() override {
    for (const Json::Value& set : rows(R"(
             SELECT no FROM collectionT JOIN players ON user_id = :id WHERE no BETWEEN 1 AND 8 AND level >= enabledLevel
               AND requiredItemNo1 IN (SELECT item_no FROM stock WHERE user_id = :id AND item_type = 2 AND count > 0)
               AND requiredItemNo2 IN (SELECT item_no FROM stock WHERE user_id = :id AND item_type = 2 AND count > 0)
               AND requiredItemNo3 IN (SELECT item_no FROM stock WHERE user_id = :id AND item_type = 2 AND count > 0)
               AND requiredItemNo4 IN (SELECT item_no FROM stock WHERE user_id = :id AND item_type = 2 AND count > 0))")) {
      if (does(8, "trade_collection.php", "{'collection_id':" + set["no"].asString() + "}")) {
        today.push_back("trades " + set["no"].asString());
        return true;
      }
    }
    if (now < lastLook + 300) return false;
    lastLook = now;
    if (now > lastRound + 2 * 60 * 60) helpsFriends();
    buys(120000);
    spends();
    for (const Json::Value& stove : rows(R"(  -- one stove of each type that the player has
             SELECT object_no AS no FROM placed JOIN players USING (user_id) WHERE user_id = :id AND type IN (9, 10, 11) AND cost < gold / 2
             GROUP BY type ORDER BY count(*), cost DESC)"))
      if (buys(stove["no"].asInt64())) break;
    does(5, "start_eventmission.php", "{}");
    if (does(5, "get_complete_eventmission.php", "{}")) today.push_back("festival won");
    does(12, "roulette_play.php", "{}");
    for (const Json::Value& thing : rows("SELECT * FROM placed WHERE user_id = :id AND touchRewardNo > 0"))
      does(2, "action_save.php", name(thing));
    if (lastLevel >= 8) {
      does(4, "treasure_info.php", "{}");
      does(4, "treasure_arrival_reward.php", "{}");
      does(4, "treasure_move_spot.php", "{}");
    }
    if (lastLevel >= 4) {
      const Json::Value board = send("start_bingo.php");
      while (does(
          8, "play_bingo.php",
          "{'board_no':" + board["board_no"].asString() + ",'ball_color':0,'ball_number':0,'cost_type':1}")) {
      }
    }
    for (int area : {0, 1}) {
      const int64_t next = one(area == 0 ? "SELECT farm_level + 1 AS n FROM players WHERE user_id = :id"
                                         : "SELECT store_level + 1 AS n FROM players WHERE user_id = :id");
      if (does(6, "buy_expand.php", "{'expand_id':" + std::to_string((area + 1) * 100 + next) + "}"))
        today.push_back((area ? "restaurant " : "farm ") + std::to_string(next));
    }
    return true;
  }

  void helpsFriends() {
    lastRound = now;
    const int64_t end = now + setting("MINUTES", 45) * 60 / 10;
    for (const Json::Value& neighbour : rows("SELECT user_id FROM players WHERE user_id <> :id")) {
      if (now > end) return;
      const std::string who = "{'buddy_id':" + neighbour["user_id"].asString();
      does(5, "newbuddy_add.php", who + "}");
      does(10, "visit_user.php", who + ",'from':1}");
      for (const char* help : {"request_care.php", "request_crew.php"}) {
        for (const Json::Value& thing :
             rows(R"(SELECT * FROM placed WHERE user_id = :value AND (is_field(type) OR crewEnable)
                     ORDER BY end_time DESC)",
                  neighbour["user_id"].asInt64())) {
          if (now > end) return;
          if (does(3, help, who + "," + name(thing).substr(1))) break;
        }
      }
    }
  }

  bool spends() override {
    for (const Json::Value& ware : rows(R"(
             SELECT no FROM fixedObjectT JOIN players ON user_id = :id
             WHERE type NOT IN (4, 9, 10, 11, 12, 16, 17, 18, 20, 21) AND costType = 0 AND isDelete = 0 AND limitedType = 0
               AND enabledLevel <= level AND cost < :value / 2 AND no NOT IN (SELECT object_no FROM things WHERE user_id = :id)
             ORDER BY cost DESC)",
                                        spare())) {
      if (buys(ware["no"].asInt64())) return true;
    }
    return false;
  }

  static int setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
  }

  void keepEvening(const std::string& folder) {
    std::filesystem::create_directories(folder);
    for (const auto& file : std::filesystem::directory_iterator(options.dataDirectory)) {
      if (file.is_regular_file()) std::filesystem::copy(file, folder);
    }
    std::ofstream(folder + "/when") << now << "\n";
  }

  static constexpr int64_t kHour = 60 * 60, kMondayMorning = 1'799'049'600;
  std::map<int64_t, Ledger> ledger;
  std::vector<std::string> today;
  int64_t lastGold = 0, lastCoupons = 0, lastMoment = 0, lastLook = 0, lastRound = 0;
};

TEST_F(TwoWeeks, TellWhatEveryDayAndLevelIsWorth) {
  const int days = setting("DAYS", 0), sittings = setting("SITTINGS", 4), minutes = setting("MINUTES", 45);
  if (days == 0) GTEST_SKIP() << "DAYS=14 plays them";
  const char* keep = std::getenv("KEEP");
  for (int day = 0; day < days; ++day) {
    const int64_t before = lastLevel;
    for (int sitting = 0; sitting < sittings; ++sitting) {
      now = start + day * 24 * kHour + sitting * 12 * kHour / std::max(1, sittings - 1);
      if (keep && sitting == sittings - 1) keepEvening(keep + ("/" + std::to_string(day + 1)));
      today.push_back("-- sitting " + std::to_string(sitting + 1));
      enter();
      lastGold = purse();
      lastMoment = now;
      plays(minutes * 60);
    }
    std::printf("day %2d: level %d, %d gold, %d coupons, %d fans, %d stoves, %d buffets\n", day + 1,
                int(lastLevel), int(purse()), int(lastCoupons),
                int(number(send("get_notify.php")["max_popular"])),
                int(one("SELECT count(*) AS n FROM placed WHERE user_id = :id AND type IN (9, 10, 11)")),
                int(one("SELECT count(*) AS n FROM placed WHERE user_id = :id AND type = 12")));
    for (const Json::Value& ware :
         rows("SELECT imageName FROM fixedObjectT JOIN players ON user_id = :id "
              "WHERE isDelete = 0 AND enabledLevel > :value AND enabledLevel <= level",
              before))
      today.push_back("shop: " + ware["imageName"].asString());
    const Json::Value festival = send("get_eventmission_info.php", "{'language_type':1}");
    if (number(festival["result"]) == Ok)
      today.push_back("festival " + festival["target_count"].asString() + " of " +
                      festival["target_total"].asString());
    for (const std::string& event : today) std::printf("      %s\n", event.c_str());
    today.clear();
  }
  for (const Json::Value& deed : rows("SELECT deed, count FROM deeds WHERE user_id = :id AND target = 0"))
    std::printf("%s %d ", deed["deed"].asCString(), deed["count"].asInt());
  std::printf("\n");
  int64_t played = 0;
  for (const auto& [level, page] : ledger) {
    played += page.seconds;
    int64_t all = 0;
    for (const auto& [source, gold] : page.earned) all += source == "coupons" ? 0 : gold;
    std::printf("level %2d  until %5.1f h  %6.0f gold/min :", int(level), double(played) / 3600,
                double(all) / std::max<double>(1, double(page.seconds) / 60));
    for (const auto& [source, gold] : page.earned) std::printf(" %s %d", source.c_str(), int(gold));
    std::printf("\n");
  }
  EXPECT_GE(lastLevel, 10);
}

}  // namespace
