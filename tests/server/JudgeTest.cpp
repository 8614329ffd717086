// Tests that the server refuses what the rules forbid, such as harvests that come too early, and that honest
// players lose nothing.
#include <map>

#include "PlayTest.h"

namespace {

class JudgeTest : public PlayTest {
 protected:
  void change(const char* sql) { db.change(sql, player); }

  std::string outcomeOf(const std::string& endpoint, const Json::Value& request) {
    static const std::map<std::string, std::map<int, std::string>> special = {
        {"request_care.php", {{2, "somebody cares already"}, {3, "too soon after the last time"}}},
        {"request_crew.php", {{2, "a crew is there"}}},
        {"newbuddy_add.php", {{2, "the list is full"}}},
        {"user_login.php", {{8, "not signed in"}}},
        {"user_cover_confirm.php", {{8, "not signed in"}}},
        {"user_overlap_confirm.php", {{8, "not signed in"}}}};
    const int result = resultOf(endpoint, request);
    if (special.contains(endpoint) && special.at(endpoint).contains(result))
      return special.at(endpoint).at(result);
    return result == Ok                   ? "done"
           : result == Refused            ? "refused"
           : result == LoginNoLongerValid ? "the session is over"
                                          : "result " + std::to_string(result);
  }
  std::string outcome(const std::string& endpoint, const std::string& fields = "{}") {
    Json::Value request = json(fields);
    for (const char* name : {"user_id", "user_key"}) request[name] = player[name];
    request["key"] = ++key;
    return outcomeOf(endpoint, request);
  }

  void fillShelf() {
    change(
        "UPDATE things SET goods_no = 201, goods_count = 10000 WHERE user_id = :user_id AND object_no = "
        "120000");
  }
  // Tells the server that guests have bought `sold` servings. Returns the number that the server pays for.
  int64_t settle(int sold) {
    const std::string servings = std::to_string(sold);
    constexpr int price = 20;
    return number(send("sales_settlement.php", "{" + thing(120000) + ",'food_id':201,'food_count':" +
                                                   servings + ",'tip_count':0}")["add_gold"]) /
           price;
  }
};

constexpr int kGuestSeconds = 8;  // between two guests in a new restaurant

TEST_F(JudgeTest, GuestsComeNoFasterForWhoReportsMore) {
  fillShelf();
  int64_t sold = 0;
  for (int i = 0; i < 50; ++i) sold += settle(500);
  EXPECT_LE(sold, 5);
  now += 10 * kGuestSeconds;
  for (int i = 0; i < 50; ++i) sold += settle(500);
  EXPECT_GE(sold, 10);
  EXPECT_LE(sold, 15);
  for (int i = 0; i < 50; ++i) {
    send("sell_save.php",
         "{'food_list':[{" + thing(120000) + ",'food_count':0,'sales_volume':500,'tip_count':0}]}");
    sold += settle(500);
  }
  EXPECT_LE(sold, 15);
}

// Guests need different times to reach the counters, and some of the game's reports of sales get lost.
TEST_F(JudgeTest, EveryHonestServingIsPaid) {
  fillShelf();
  constexpr int hour = 3600;
  std::vector<int> bought(hour + 60);
  for (int guest = 0; guest * kGuestSeconds < hour; ++guest)
    ++bought[static_cast<size_t>(guest * kGuestSeconds + 4 + 9 * (guest / 5 % 5))];
  int64_t all = 0, paid = 0, waiting = 0;
  for (int second = 0; second < hour; ++second, ++now) {
    all += bought[static_cast<size_t>(second)];
    waiting += bought[static_cast<size_t>(second)];
    if (second % 30 == 0 && second % 70 != 0)
      send("sell_save.php", "{'food_list':[{" + thing(120000) +
                                ",'food_count':" + std::to_string(10000 - all) +
                                ",'sales_volume':" + std::to_string(waiting) + ",'tip_count':0}]}");
    if (second % 100 == 99) paid += settle(static_cast<int>(std::exchange(waiting, 0)));
  }
  EXPECT_GT(all, 400);
  EXPECT_EQ(all, paid + waiting);
}

// At a login the server sells to the guests who came while the game was closed.
TEST_F(JudgeTest, NoGuestBuysInTheGameAndWhileItIsAway) {
  EXPECT_TRUE(server.command("place 60000 15 15"));  // without the restaurant no guests come
  fillShelf();
  constexpr int hour = 3600;
  int64_t sold = 0;
  for (int second = 0; second < hour; second += 40, now += 40) {
    sold += settle(500);
    if (second % 1200 == 0) enter();
  }
  enter();
  sold += settle(500);
  EXPECT_GE(sold, hour / kGuestSeconds - 10);
  EXPECT_LE(sold, hour / kGuestSeconds + 10);
}

TEST_F(JudgeTest, GuestsOfTheNightBuyAlsoWhenTheGameReportsSalesFirst) {
  EXPECT_TRUE(server.command("place 60000 15 15"));
  fillShelf();
  now += 8 * 3600;
  send("sell_save.php", "{'food_list':[]}");
  enter();
  EXPECT_GT(settle(0), 1000);
}

// The server runs on the player's computer, whose clock may have been some hours ahead.
TEST_F(JudgeTest, GuestsAndStovesGoOnWhenTheClockIsPutRight) {
  constexpr int hours = 9 * 3600;
  const std::string stove = "{" + thing(90000) + "}";
  const auto cook = [&] {
    change("UPDATE players SET material1 = 1000 WHERE user_id = :user_id");
    const Json::Value cooking = send("start_cook.php", stove);
    EXPECT_LE(number(cooking["start_time"]), now + 2);
    now += 60;
    EXPECT_EQ("done", outcome("harvest_food.php", stove));
  };
  fillShelf();
  now += hours;
  enter();
  cook();
  EXPECT_GE(settle(20), 5);
  send("start_cook.php", stove);
  now -= hours;
  enter();
  now += 60;
  EXPECT_EQ("done", outcome("harvest_food.php", stove));
  cook();
  EXPECT_GE(settle(20), 5);
}

// The game's clock may be two seconds ahead, but ten early harvests may not gain twenty seconds.
TEST_F(JudgeTest, EarlyHarvestsDoNotAddUp) {
  constexpr int kSecondsForAPiece = 10, kTimes = 30;
  const std::string field = "{" + thing(10000) + "}";
  send("harvest_material.php", field);
  const auto harvestEvery = [&](int seconds) {
    int64_t pieces = 0;
    for (int i = 0; i < kTimes; ++i) {
      now += seconds;
      const Json::Value harvest = send("harvest_material.php", field);
      if (harvest["result"] == "1") pieces += number(harvest["results"]["material_count"]);
    }
    return pieces;
  };
  EXPECT_GE(kTimes * 8 / kSecondsForAPiece, harvestEvery(8));
  EXPECT_EQ(kTimes, harvestEvery(kSecondsForAPiece));
}

TEST_F(JudgeTest, EarlyDishesDoNotAddUp) {
  constexpr int kSecondsForADish = 45, kHalfAnHour = 1800;
  const std::string stove = "{" + thing(90000) + "}";
  change("UPDATE players SET material1 = 1000 WHERE user_id = :user_id");
  int dishes = 0;
  for (const int64_t end = now + kHalfAnHour; now < end; ++now) {
    if (outcome("harvest_food.php", stove) == "done") ++dishes;
    send("start_cook.php", stove);
  }
  EXPECT_LE(dishes, kHalfAnHour / kSecondsForADish + 1);
  EXPECT_GE(dishes, kHalfAnHour / (kSecondsForADish + 1));
}

TEST_F(JudgeTest, AFriendsFarmIsCaredForOnceInAWhile) {
  const std::string olive = "'buddy_id':" + home["buddy_list"][0]["buddy_id"].asString();
  home = send("visit_user.php", "{'from':1," + olive + "}");
  EXPECT_EQ("done", outcome("request_care.php", "{" + thing(20000) + "," + olive + "}"));
  const std::string other = "{" + thing(20010) + "," + olive + "}";
  EXPECT_EQ("too soon after the last time", outcome("request_care.php", other));
  EXPECT_EQ("done", outcome("newbuddy_delete.php", "{" + olive + "}"));
  EXPECT_EQ("done", outcome("newbuddy_add.php", "{" + olive + "}"));
  EXPECT_EQ("too soon after the last time", outcome("request_care.php", other));
  enter();
  EXPECT_EQ("0", home["buddy_list"][0]["care"].asString());
}

TEST_F(JudgeTest, HelpingBringsThePieceThatIsMissing) {
  const std::string olive = "'buddy_id':" + home["buddy_list"][0]["buddy_id"].asString();
  home = send("visit_user.php", "{'from':1," + olive + "}");
  const std::string field = "{" + thing(20000) + "," + olive + "}";
  change("DELETE FROM stock WHERE user_id = :user_id");
  change(
      "INSERT INTO stock SELECT :user_id, 2, no, 5, '' FROM itemT WHERE no NOT IN (SELECT requiredItemNo4 "
      "FROM collectionT)");
  for (int i = 0; i < 10; ++i) {
    change("DELETE FROM cares WHERE helper_id = :user_id");
    change("DELETE FROM helps WHERE helper_id = :user_id");
    Json::Value found = player;
    found["item"] = number(send("request_care.php", field)["results"]["reward_item"]);
    EXPECT_TRUE(db.has("SELECT 1 FROM collectionT WHERE requiredItemNo4 = :item", found))
        << found["item"].asString();
    db.change("DELETE FROM stock WHERE user_id = :user_id AND item_no = :item", found);
  }
}

TEST_F(JudgeTest, FriendsAreMadeUntilTheListIsFull) {
  Json::Value values = player;
  db.change("INSERT INTO accounts (account_id, server_num) VALUES ('school', 1)", values);
  db.change(
      "INSERT INTO players (account_id, server_num, created, nickname) WITH RECURSIVE pupils(no) AS (SELECT "
      "1 "
      "UNION ALL SELECT no + 1 FROM pupils LIMIT 148) SELECT 'school', no, 0, no FROM pupils",
      values);
  db.change(
      "INSERT INTO friends (user_id, buddy_id) SELECT :user_id, user_id FROM players WHERE account_id = "
      "'school'",
      values);
  const auto add = [](const Json::Value& who) { return "{'buddy_id':" + who["user_id"].asString() + "}"; };
  const Json::Value mina = player, theo = newPlayer("Theo"), zoe = newPlayer("Zoe");
  EXPECT_EQ("done", outcome("newbuddy_add.php", add(theo)));
  EXPECT_EQ("the list is full", outcome("newbuddy_add.php", add(zoe)));
  player = zoe;
  EXPECT_EQ("refused", outcome("newbuddy_add.php", add(mina)));
}

TEST_F(JudgeTest, AWriterWhoIsBarredMakesNoFriends) {
  const Json::Value mina = player, rude = newPlayer("Rude");
  EXPECT_EQ("done", outcome("newmsg_block.php", "{'target_id':" + rude["user_id"].asString() + "}"));
  player = rude;
  EXPECT_EQ("refused", outcome("newbuddy_add.php", "{'buddy_id':" + mina["user_id"].asString() + "}"));
}

// Everybody may know a player's "user_id". Only the player's own devices know the "account_id".
TEST_F(JudgeTest, OnlyTheAccountsIdOpensASession) {
  Json::Value stranger = json("{'from':1}");
  stranger["user_id"] = player["user_id"];
  EXPECT_EQ("refused", outcomeOf("login.php", stranger));
  stranger["account_id"] = newPlayer("Theo")["account_id"];
  EXPECT_EQ("refused", outcomeOf("login.php", stranger));
  EXPECT_EQ("done", outcome("get_notify.php"));

  Json::Value tablet = player;
  tablet["key"] = 5;
  const Json::Value session = ask("login.php", tablet)["user_key"];
  EXPECT_EQ(session, ask("login.php", tablet)["user_key"])
      << "the answer got lost, and the same login came again";
  EXPECT_EQ("the session is over", outcome("get_notify.php"));
  player["user_key"] = session;
  EXPECT_EQ("done", outcome("get_notify.php"));
}

// Friends on a platform know each other's ids, so an id alone must not open an account.
TEST_F(JudgeTest, APlatformsIdNeedsThePlatformsProof) {
  const std::string key = readStoreKey(options.dataDirectory);
  Json::Value google =
      json("{'confirm_type':1,'confirm_id':'mina','market_id':1,'app_version':'1.0.0','language_type':2}");
  google["account_id"] = player["account_id"];
  EXPECT_EQ("done", outcomeOf("user_cover_confirm.php", google));
  EXPECT_EQ(player["user_id"], ask("user_login.php", google)["user_id"]);
  const std::pair<const char*, std::string> wrong[] = {
      {"none", ""},
      {"of somebody else", proveSignIn(key, 1, "theo", now)},
      {"of another platform", proveSignIn(key, 3, "mina", now)},
      {"of another server", proveSignIn("other key", 1, "mina", now)},
      {"of last week", proveSignIn(key, 1, "mina", now - 7 * 86400)}};
  for (const auto& [whose, proof] : wrong) {
    google["confirm_proof"] = proof;
    for (const char* endpoint : {"user_login.php", "user_cover_confirm.php", "user_overlap_confirm.php"})
      EXPECT_EQ("not signed in", outcomeOf(endpoint, google)) << whose;
  }
}

TEST_F(JudgeTest, ACrewLeavesTheNeighboursDishToOthers) {
  const std::string olive = "'buddy_id':" + home["buddy_list"][0]["buddy_id"].asString();
  constexpr int kBurgerBar = 90030, kCrewTime = 300, kThought = 20;
  db.change("UPDATE things SET start_time = :now, end_time = :now + 900 WHERE object_no = 90030",
            json("{'now':" + std::to_string(now) + "}"));
  const auto stove = [&](const char* field) {
    home = send("visit_user.php", "{" + olive + ",'from':1}");
    for (const Json::Value& each : home["store_f_list"]) {
      if (number(each["object_no"]) == kBurgerBar) return number(each[field]);
    }
    return int64_t{-1};
  };
  const int64_t end = stove("grow_end_time");
  const std::string offer = "{" + thing(kBurgerBar) + "," + olive + "}";
  EXPECT_EQ("done", outcome("request_crew.php", offer));
  EXPECT_EQ("a crew is there", outcome("request_crew.php", offer));
  const int64_t done = now + kThought + kCrewTime;
  now += 60;
  EXPECT_EQ(done, stove("grow_end_time")) << "for the player whose crew it is";
  const Json::Value mina = player;
  player = newPlayer("Theo");
  EXPECT_EQ(end, stove("grow_end_time")) << "for another player";
  EXPECT_EQ("done", outcome("request_crew.php", offer));
  now = done;
  player = mina;
  EXPECT_EQ("220", send("get_notify.php")["complete_list"][0]["gold"].asString());
}

TEST_F(JudgeTest, TheRestaurantIsBuiltAndNotBoughtOff) {
  change("INSERT INTO missions VALUES (:user_id, 1005, 1, 0)");
  EXPECT_EQ("0", send("get_mission_info.php", "{'mission_no':1005}")["coupon"].asString());
  EXPECT_EQ("refused", outcome("instantly_mission.php", "{'mission_no':1005}"));
}

}  // namespace
