// Tests missions, awards, the tasks of the day, the weekly festival and collections.
#include <set>

#include "PlayTest.h"

namespace {

class GoalsTest : public PlayTest {
 protected:
  Json::Value rows(const char* sql, const Json::Value& no = 0) {
    Json::Value values;
    values["id"] = Json::Int64(number(player["user_id"]));
    values["no"] = no;
    return db.rows(sql, values);
  }

  Json::Value owned() { return rows("SELECT gold, coupon FROM players WHERE user_id = :id"); }

  // Makes the player reach a goal of any kind except OWN_FARM.
  void reach(const std::string& goal, const Json::Value& target, int64_t count) {
    const std::string no = target.asString(), times = std::to_string(count);
    if (goal == "OWN_NO") {
      server.command("give object " + no + " " + times);
    } else if (goal == "OWN_TYPE") {
      const Json::Value object = rows("SELECT no FROM fixedObjectT WHERE type = :no LIMIT 1", target)[0];
      server.command("give object " + object["no"].asString() + " " + times);
    } else if (goal == "POPULARITY") {
      for (const char* place : {"14 5", "14 13"}) server.command(std::string("place 190060 ") + place);
    } else if (goal == "LEVEL") {
      server.command("give xp 90000000");
    } else if (goal == "OWN_SIZE") {
      rows("UPDATE players SET farm_level = :no % 100, store_level = :no % 100 WHERE user_id = :id", target);
    } else {
      Json::Value values;
      values["id"] = Json::Int64(number(player["user_id"]));
      values["goal"] = goal;
      values["target"] = target;
      values["count"] = Json::Int64(count);
      db.rows(R"(INSERT INTO deeds VALUES (:id, :goal, :target, :count)
          ON CONFLICT DO UPDATE SET count = count + excluded.count)",
              values);
    }
  }
};

TEST_F(GoalsTest, MissionsLeadFromTheFirstToTheLast) {
  std::set<int64_t> done;
  const size_t all = rows("SELECT count(*) AS n FROM missionGoalT")[0]["n"].asUInt();
  while (done.size() < all) {
    const Json::Value open =
        rows(R"(SELECT missions.mission_no AS no, goal, target, goalCount, finishCoupon FROM missions
        JOIN missionGoalT ON no = mission_no WHERE user_id = :id AND state < 2 ORDER BY no LIMIT 1)")[0];
    if (open.isNull()) break;
    send("start_mission.php", "{'mission_no':" + open["no"].asString() + "}");
    if (open["goal"] == "SELL" && open["finishCoupon"] > 0) {
      server.command("give coupon 500");
      const std::string which = "{'mission_no':" + open["no"].asString() + "}";
      EXPECT_EQ(Ok, result("instantly_mission.php", which));
      const Json::Value paid = owned();
      EXPECT_EQ(Ok, resultOf("instantly_mission.php", last)) << "the answer got lost";
      EXPECT_EQ(paid, owned());
    } else {
      reach(open["goal"].asString(), open["target"], open["goalCount"].asInt64());
    }
    const Json::Value cleared = send("get_complete_mission.php");
    ASSERT_EQ(Ok, number(cleared["result"])) << open["no"].asString();
    EXPECT_TRUE(done.insert(number(cleared["mission_no"])).second);
  }
  EXPECT_EQ(all, done.size());
  EXPECT_NE(Ok, result("get_complete_mission.php"));
}

TEST_F(GoalsTest, WhatStandsCountsAndWhatIsDoneBeginsWithTheMission) {
  const auto read = [&](int64_t mission) {
    const std::string which = "{'mission_no':" + std::to_string(mission) + "}";
    send("start_mission.php", which);
    return send("get_mission_info.php", which);
  };
  rows("UPDATE players SET store_level = 4 WHERE user_id = :id");
  rows("INSERT INTO missions VALUES (:id, 1017, 0, 0)");
  EXPECT_EQ(2, number(read(1017)["state"]));  // it asks for a size that the restaurant already has
  reach("SELL", 0, 50);
  rows("INSERT INTO missions VALUES (:id, 1006, 2, 0)");
  EXPECT_EQ("1007", send("get_complete_mission.php")["mission_list"][0].asString());
  reach("SELL", 0, 4);
  const Json::Value sales = read(1007);
  EXPECT_EQ(1, number(sales["state"]));
  EXPECT_EQ(4, number(sales["count"]));
}

TEST_F(GoalsTest, EveryAwardHasItsMedals) {
  for (const Json::Value& award :
       rows("SELECT * FROM awardGoalT JOIN awardT USING (no) WHERE goal <> 'OWN_FARM'"))
    reach(award["goal"].asString(), award["target"], award["targetCount3"].asInt64());
  int medals = 0;
  while (result("get_complete_award.php") == Ok) ASSERT_LT(++medals, 100);
  EXPECT_EQ(7 * 4, medals);
}

TEST_F(GoalsTest, LawnMakesNobodyRich) {
  for (int tile = 0; tile < 30; ++tile)
    EXPECT_EQ(Ok, result("object_install.php", spot(200000, 0, 1 + tile % 8 * 2, 1 + tile / 8 * 2)));
  EXPECT_EQ(0, number(send("get_notify.php")["award_count"]));
}

TEST_F(GoalsTest, TheDayHasThreeTasksAndTurnsOver) {
  server.command("give xp 90000");
  const Json::Value day = send("get_dailymission_info.php");
  ASSERT_EQ(3u, day["submission_list"].size());
  const std::string first = "{'no':" + day["submission_list"][0]["no"].asString() + "}";
  EXPECT_NE(Ok, result("get_dailymission_subreward.php", first));
  int ends = 0;
  for (const Json::Value& task : day["submission_list"]) {
    const Json::Value goal =
        rows("SELECT * FROM dailyGoalT WHERE no = :no", Json::Int64(number(task["no"])))[0];
    reach(goal["goal"].asString(), goal["target"], number(task["total"]));
    const Json::Value paid = send("get_dailymission_subreward.php", "{'no':" + task["no"].asString() + "}");
    EXPECT_EQ(Ok, number(paid["result"])) << goal["goal"].asString();
    ends += static_cast<int>(number(paid["dailymission_end"]));
  }
  EXPECT_EQ(1, ends);
  const Json::Value paid = owned();
  EXPECT_EQ(Ok, resultOf("get_dailymission_subreward.php", last)) << "the answer got lost";
  EXPECT_EQ(paid, owned());
  EXPECT_EQ(Refused, result("get_dailymission_subreward.php", first));
  now += number(day["end_time"]);
  for (const Json::Value& task : send("get_dailymission_info.php")["submission_list"])
    EXPECT_EQ(0, number(task["count"]));
}

TEST_F(GoalsTest, TheDaysTasksAreNewUntilTheyAreRead) {
  server.command("give xp 90000");
  enter();
  for (const Json::Value& task :
       rows("SELECT goal, target FROM tasks JOIN dailyGoalT USING (no) WHERE user_id = :id AND kind = 0"))
    reach(task["goal"].asString(), task["target"], 1);
  enter();
  EXPECT_EQ("0", home["dailymission_state"].asString());
  send("get_dailymission_info.php");
  enter();
  EXPECT_EQ("1", home["dailymission_state"].asString());
}

// The player has no restaurant, fruit tree or harvest house yet.
TEST_F(GoalsTest, NoDayAsksForWhatThePlayerCannotDo) {
  server.command("give xp 4000");
  for (int day = 0; day < 14; ++day, now += 24 * 60 * 60) {
    enter();
    const Json::Value tasks = send("get_dailymission_info.php")["submission_list"];
    EXPECT_EQ(3u, tasks.size()) << day;
    for (const Json::Value& task : tasks) {
      const Json::Value goal =
          rows("SELECT goal, target FROM dailyGoalT WHERE no = :no", Json::Int64(number(task["no"])))[0];
      static const std::set<std::string> possible = {"HARVEST", "SELL_MATERIAL", "PLACE", "VISIT", "CARE"};
      EXPECT_TRUE(possible.count(goal["goal"].asString()) && goal["target"] != 103)
          << goal["goal"].asString();
    }
  }
}

TEST_F(GoalsTest, TheFestivalBeginsEveryWeek) {
  EXPECT_NE("", send("start_eventmission.php")["err_msg"].asString());
  server.command("give xp 90000");
  for (int week = 0; week < 2; ++week) {
    EXPECT_EQ(Ok, result("start_eventmission.php"));
    EXPECT_EQ(2, result("get_complete_eventmission.php"));
    const Json::Value festival = send("get_eventmission_info.php", "{'language_type':2}");
    const Json::Value goal = rows(
        "SELECT goal, target FROM tasks JOIN eventMissionT USING (no) WHERE user_id = :id "
        "AND kind = 1 ORDER BY period DESC")[0];
    reach(goal["goal"].asString(), goal["target"], number(festival["target_total"]));
    EXPECT_EQ(number(festival["reward_gold"]), number(send("get_complete_eventmission.php")["reward_gold"]));
    EXPECT_EQ(2, result("get_complete_eventmission.php"));
    now = number(festival["end_time"]);
  }
  now += 5 * 86400;  // the third festival is in its second half, when nobody can begin it
  EXPECT_NE(Ok, result("start_eventmission.php"));
}

TEST_F(GoalsTest, WhatIsDoneBeforeTheFestivalIsOpenedCounts) {
  server.command("give xp 90000");
  enter();
  const Json::Value goal = rows(
      "SELECT goal, target FROM tasks JOIN eventMissionT USING (no) WHERE user_id = :id AND kind = 1")[0];
  reach(goal["goal"].asString(), goal["target"], 5);
  EXPECT_EQ(Ok, result("start_eventmission.php"));
  EXPECT_EQ(5, number(send("get_eventmission_info.php", "{'language_type':2}")["target_count"]));
}

TEST_F(GoalsTest, GuestsOfTheNightCountForTheVillageFestival) {
  server.command("give xp 90000");
  server.command("place 60000 15 15");
  constexpr int kVillageFestival = 100;
  int64_t festival = 0, sold = 0;
  while (festival != kVillageFestival) {
    now += 7 * 86400;
    rows("UPDATE things SET goods_no = 201, goods_count = 100 WHERE user_id = :id AND object_no = 120000");
    enter();
    EXPECT_EQ("0", home["dailymission_state"].asString()) << "the day's tasks are new";
    festival =
        rows("SELECT no FROM tasks WHERE user_id = :id AND kind = 1 ORDER BY period DESC")[0]["no"].asInt64();
    sold = number(send("get_eventmission_info.php", "{'language_type':2}")["target_count"]);
  }
  EXPECT_GT(sold, 0);
}

// The player closes the game on Sunday before it collects the reward. The winner comes back on Friday, too
// late for the next festival.
TEST_F(GoalsTest, AFestivalWonLastWeekIsPaid) {
  server.command("give xp 90000");
  for (const bool wins : {false, true}) {
    EXPECT_EQ(Ok, result("start_eventmission.php"));
    const Json::Value festival = send("get_eventmission_info.php", "{'language_type':2}");
    const Json::Value goal = rows(
        "SELECT goal, target FROM tasks JOIN eventMissionT USING (no) WHERE user_id = :id "
        "AND kind = 1 ORDER BY period DESC")[0];
    if (wins) reach(goal["goal"].asString(), goal["target"], number(festival["target_total"]));
    now = number(festival["end_time"]) + (wins ? 4 * 86400 : 0);
    enter();
    if (!wins) reach(goal["goal"].asString(), goal["target"], number(festival["target_total"]));  // too late
    const Json::Value won = send("get_complete_eventmission.php");
    EXPECT_EQ(wins ? "1" : "2", won["result"].asString());
    EXPECT_EQ(wins ? festival["icon_image_url"] : Json::Value(), won["icon_image_url"]);
    EXPECT_EQ(wins ? Json::Value("2") : Json::Value(), won["state"]);  // 2: nothing new to begin
  }
}

TEST_F(GoalsTest, APrizeIsANewThingOnce) {
  const auto placed = [this] {
    enter();
    return rows("SELECT sum(count) AS n FROM deeds WHERE user_id = :id AND deed = 'PLACE' AND target = 0")
        [0]["n"]
            .asInt64();
  };
  server.command("give object 80010 1");
  EXPECT_EQ(Ok, result("get_inven.php", spot(80010, 0, 14, 14)));
  EXPECT_EQ(1, placed());
  EXPECT_EQ(Ok, result("put_inven.php", "{" + thing(80010) + "}"));
  EXPECT_EQ(Ok, result("get_inven.php", spot(80010, 0, 14, 14)));
  EXPECT_EQ(1, placed());
}

TEST_F(GoalsTest, CollectionsAreTradedPieceByPiece) {
  server.command("give xp 900");
  for (int item = 11; item <= 14; ++item) {
    EXPECT_NE(Ok, result("trade_collection.php", "{'collection_id':1}"));
    server.command("give item " + std::to_string(item) + " 1");
  }
  EXPECT_EQ(Ok, result("trade_collection.php", "{'collection_id':1}"));
  EXPECT_NE(Ok, result("trade_collection.php", "{'collection_id':1}"));
}

}  // namespace
