// The server as judge: who reports, presses or asks faster than the clock allows gains nothing, and who plays
// honestly over a slow network loses nothing.

#include <algorithm>
#include <set>

#include "PlayTest.h"

namespace {

class JudgeTest : public PlayTest {
 protected:
  // Of the player.
  Json::Value row(const char* sql) { return db.row(sql, player); }
  void change(const char* sql) { db.change(sql, player); }
  int64_t gold() { return row("SELECT gold FROM players WHERE user_id = :user_id")["gold"].asInt64(); }
  int64_t coupons() { return row("SELECT coupon FROM players WHERE user_id = :user_id")["coupon"].asInt64(); }

  void fillShelf() {
    change(
        "UPDATE things SET goods_no = 201, goods_count = 10000 WHERE user_id = :user_id AND object_no = "
        "120000");
  }
  // The servings that the server has paid for; the game tells what it has sold since.
  int64_t settle(int sold) {
    const std::string servings = std::to_string(sold);
    constexpr int price = 20;
    return number(send("sales_settlement.php", "{" + thing(120000) + ",'food_id':201,'food_count':" +
                                                   servings + ",'tip_count':0}")["add_gold"]) /
           price;
  }
};

constexpr int kGuestSeconds = 8;  // from one to the next in a new restaurant

TEST_F(JudgeTest, GuestsComeNoFasterForWhoReportsMore) {
  fillShelf();
  int64_t sold = 0;
  for (int i = 0; i < 50; ++i) sold += settle(500);
  EXPECT_LE(sold, 5);  // who was on the way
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

// The way to the counters is long for some and short for others, uploads get lost, and the player settles in
// between.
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

// A game that was away for a moment logs in again, and the server serves the guests of that moment only.
TEST_F(JudgeTest, NoGuestBuysInTheGameAndWhileItIsAway) {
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

// The server's clock was ahead for a while: a player's own computer may change its time zone.
TEST_F(JudgeTest, GuestsAndStovesGoOnWhenTheClockIsPutRight) {
  constexpr int hours = 9 * 3600;
  const std::string stove = "{" + thing(90000) + "}";
  const auto cook = [&] {
    change("UPDATE players SET material1 = 1000 WHERE user_id = :user_id");
    const Json::Value cooking = send("start_cook.php", stove);
    EXPECT_LE(number(cooking["start_time"]), now + 2);
    now += 60;
    EXPECT_EQ(1, result("harvest_food.php", stove));
  };
  fillShelf();
  now += hours;
  enter();
  cook();
  EXPECT_GE(settle(20), 5);
  now -= hours;
  enter();
  cook();
  EXPECT_GE(settle(20), 5);
}

// The game's clock may be ahead by two seconds, but not by two more with every harvest.
TEST_F(JudgeTest, EarlyHarvestsDoNotAddUp) {
  const std::string field = "{" + thing(10000) + "}", stove = "{" + thing(90000) + "}";
  send("harvest_material.php", field);
  for (const int pause : {8, 10}) {  // a piece takes 10 s
    const int64_t start = now;
    int64_t pieces = 0;
    for (int i = 0; i < 30; ++i) {
      now += pause;
      const Json::Value harvest = send("harvest_material.php", field);
      if (harvest["result"] == "1") pieces += number(harvest["results"]["material_count"]);
    }
    EXPECT_LE(pieces, (now - start) / 10);
    EXPECT_EQ(pause == 10 ? 30 : 20, pieces);
  }

  int dishes = 0;
  change("UPDATE players SET material1 = 1000 WHERE user_id = :user_id");
  const int64_t first = now;
  while (now < first + 1800) {
    if (result("harvest_food.php", stove) == 1) ++dishes;
    result("start_cook.php", stove);
    now += 1;
  }
  EXPECT_LE(dishes, 1800 / 45 + 1);
  EXPECT_GE(dishes, 1800 / 46);
}

TEST_F(JudgeTest, HelpRestsHoweverFriendsComeAndGo) {
  const std::string olive = home["buddy_list"][0]["buddy_id"].asString(),
                    buddy = "{'buddy_id':'" + olive + "'}";
  home = send("visit_user.php", "{'buddy_id':'" + olive + "','from':1}");
  const std::string other = "{" + thing(20010) + ",'buddy_id':'" + olive + "'}";
  EXPECT_EQ(1, result("request_care.php", "{" + thing(20000) + ",'buddy_id':'" + olive + "'}"));
  EXPECT_EQ(1, result("newbuddy_delete.php", buddy));
  EXPECT_EQ(1, result("newbuddy_add.php", buddy));
  EXPECT_EQ(3, result("request_care.php", other));
  enter();
  EXPECT_EQ(0, number(home["buddy_list"][0]["care"]));
}

TEST_F(JudgeTest, NobodyHasToBearAFriend) {
  const Json::Value mina = player;
  const std::string toMina = "{'buddy_id':" + mina["user_id"].asString() + "}";
  const auto add = [&](const Json::Value& who) {
    player = who;
    return result("newbuddy_add.php", toMina);
  };
  const auto byMina = [&](const char* endpoint, const char* name, const Json::Value& who) {
    player = mina;
    return result(endpoint,
                  "{'" + std::string(name) + "':" + who["user_id"].asString() + ",'from':1,'text':'Hi'}");
  };
  const auto friendsOfMina = [&] {
    player = mina;
    std::set<std::string> names;
    const std::string again = "{'from':2,'buddy_id':" + mina["user_id"].asString() + "}";
    const Json::Value friends = send("visit_user.php", again)["buddy_list"];
    for (const Json::Value& buddy : friends) names.insert(buddy["nickname"].asString());
    return names;
  };
  const auto fiftyFriendsOfMina = [&](const char* house, bool areChosen) {
    Json::Value values = mina;
    values["house"] = house;
    values["chosen"] = areChosen ? 1 : 0;
    db.change("INSERT INTO accounts (account_id, login_from) VALUES (:house, :house)", values);
    db.change(
        "INSERT INTO players (account_id, server_num, created, nickname) WITH RECURSIVE fifty(no) AS "
        "(SELECT 1 UNION ALL SELECT no + 1 FROM fifty LIMIT 50) SELECT :house, no, 0, :house || no FROM "
        "fifty",
        values);
    db.change(
        "INSERT INTO friends (user_id, buddy_id, is_chosen) SELECT :user_id, user_id, :chosen FROM players "
        "WHERE account_id = :house",
        values);
  };
  // Strangers find room in one half of the list, where the oldest gives way whom she has never answered.
  std::vector<Json::Value> crowd;
  const auto crowdComes = [&](int some) {
    for (int i = 0; i < some; ++i) {
      ++now;
      crowd.push_back(newPlayer("P" + std::to_string(crowd.size())));
      EXPECT_EQ(1, add(crowd.back()));
    }
  };
  fiftyFriendsOfMina("school", false);
  crowdComes(6);
  EXPECT_EQ(2, byMina("newmsg_write.php", "buddy_id", crowd[4]));
  EXPECT_EQ(1, byMina("visit_user.php", "buddy_id", crowd[5]));
  crowdComes(80);
  const std::set<std::string> friends = friendsOfMina();
  EXPECT_EQ(78u, friends.size());
  for (const char* name : {"Olive", "P4", "P5", "P85"}) EXPECT_EQ(1u, friends.count(name)) << name;

  // The whole list is for whom she chooses.
  fiftyFriendsOfMina("club", true);
  for (int i = 0; i < 22; ++i)
    EXPECT_EQ(1, byMina("newbuddy_add.php", "buddy_id", newPlayer("Q" + std::to_string(i))));
  EXPECT_EQ(150u, friendsOfMina().size());
  EXPECT_EQ(1, byMina("newbuddy_add.php", "buddy_id", crowd[0]));
  EXPECT_EQ(150u, friendsOfMina().size());

  EXPECT_EQ(1, byMina("newbuddy_delete.php", "buddy_id", crowd[0]));
  EXPECT_EQ(0, add(crowd[0]));
  // In the game it is a full list: any other refusal would make it load anew.
  change(("INSERT INTO deeds VALUES (:user_id, 'HELPED_BY', " + mina["user_id"].asString() + ", 1)").c_str());
  EXPECT_EQ(4, result("add_buddy.php", toMina));
  EXPECT_EQ(1, byMina("newbuddy_add.php", "buddy_id", crowd[0]));  // who has thought better of it
  const Json::Value rude = newPlayer("Rude");
  EXPECT_EQ(1, byMina("newmsg_block.php", "target_id", rude));
  EXPECT_EQ(0, add(rude));
}

TEST_F(JudgeTest, NoStrangerStandsInAFriendsWay) {
  const Json::Value mina = player;
  const std::string toMina = "'buddy_id':" + mina["user_id"].asString(),
                    field = "{" + thing(10000) + "," + toMina + "}";
  std::vector<Json::Value> others;
  const auto careAs = [&](size_t who) {
    player = others[who];
    return result("request_care.php", field);
  };
  for (const char* name : {"Theo", "Zoe", "Ben"}) {
    others.push_back(player = newPlayer(name));
    EXPECT_EQ(1, result("newbuddy_add.php", "{" + toMina + "}"));
  }
  const auto stateOfField = [&] {
    return send("visit_user.php", "{" + toMina + ",'from':1}")["farm_f_list"][0]["care_state"].asString();
  };
  player = mina;
  EXPECT_EQ(2,
            result("newmsg_write.php", "{'text':'Hi','buddy_id':" + others[1]["user_id"].asString() + "}"));
  EXPECT_EQ(1, careAs(0));
  EXPECT_EQ(2, careAs(2));
  EXPECT_EQ("2", stateOfField());
  player = others[1];
  EXPECT_EQ("1", stateOfField());
  EXPECT_EQ(1, careAs(1));
  EXPECT_EQ(2, careAs(2));
  player = mina;
  const size_t fields = home["farm_f_list"].size();
  enter();
  EXPECT_EQ(fields, home["farm_f_list"].size());
  EXPECT_EQ("Zoe", home["farm_f_list"][0]["care_nickname"].asString());
  EXPECT_EQ(1, result("newbuddy_delete.php", "{'buddy_id':" + others[1]["user_id"].asString() + "}"));
  enter();
  EXPECT_EQ("1", home["farm_f_list"][0]["care_state"].asString());
}

// The same address is a whole house, or a whole town.
TEST_F(JudgeTest, OnlyTheAccountsLoginLetsAGameInWithoutAKey) {
  Json::Value stranger = json("{'from':1}");
  stranger["user_id"] = player["user_id"];
  Json::Value account = player;
  account["app_version"] = "1.0.0";
  EXPECT_EQ(1, resultOf("user_connect_check.php", account));
  EXPECT_EQ(1, resultOf("login.php", stranger));  // the player, whose answer got lost
  player["user_key"] = ask("login.php", stranger)["user_key"];
  EXPECT_EQ(1, result("get_notify.php"));  // and who plays on
  EXPECT_EQ(0, resultOf("login.php", stranger));
  // The game enters anew and asks twice. The question that arrives late doesn't put the player out.
  Json::Value twice = stranger;
  twice["user_key"] = player["user_key"];
  twice["key"] = 5;
  player["user_key"] = ask("login.php", twice)["user_key"];
  EXPECT_EQ(player["user_key"], ask("login.php", twice)["user_key"]) << "whichever answer comes first";
  const char* const kNotes = "SELECT count(*) AS n FROM answers WHERE endpoint = 'login.php'";
  const Json::Value before = db.row(kNotes);
  for (Json::Value again = twice; again["key"].asInt() < 9;) {
    again["key"] = again["key"].asInt() + 1;
    again["user_key"] = player["user_key"];
    player["user_key"] = ask("login.php", again)["user_key"];
  }
  EXPECT_EQ(before, db.row(kNotes)) << "who enters again and again fills no disk";
  EXPECT_EQ(1, result("get_notify.php"));
  EXPECT_EQ(0, resultOf("login.php", twice));
  EXPECT_EQ(1, result("get_notify.php"));
  now += 7200;
  EXPECT_EQ(1, result("get_notify.php"));
  EXPECT_EQ(0, resultOf("login.php", stranger));
  // Another device of the same account comes in although this one goes on for a moment.
  EXPECT_EQ(1, resultOf("user_connect_check.php", account));
  EXPECT_EQ(1, result("get_notify.php"));
  EXPECT_EQ(1, resultOf("login.php", stranger));
  EXPECT_EQ(99, result("get_notify.php"));
  player["user_key"] = ask("login.php", stranger)["user_key"];
  EXPECT_EQ(1, result("get_notify.php"));
  // A game that says which device it is on keeps others out even in between, and may take its time. Two
  // devices may start in the same moment: the first is not refused, and hears of the second later.
  const auto on = [](Json::Value request, const char* device) {
    request["device_id"] = device;
    return request;
  };
  for (const char* device : {"phone", "tablet"})
    EXPECT_EQ(1, resultOf("user_connect_check.php", on(account, device)));
  for (const char* door : {"login.php", "signup.php"}) EXPECT_EQ(0, resultOf(door, stranger)) << door;
  now += 7200;
  for (const char* device : {"phone", "tablet"}) EXPECT_EQ(1, resultOf("login.php", on(stranger, device)));
  // Made-up devices would make each request of this player slower, and everybody waits for it.
  for (int i = 0; i < 50; ++i) resultOf("user_connect_check.php", on(account, std::to_string(i).c_str()));
  EXPECT_GT(25, db.row("SELECT count(*) AS n FROM openings")["n"].asInt());
  EXPECT_EQ(1, resultOf("login.php", on(stranger, "49")));
}

// The phone has left the house, and the network there is another one.
TEST_F(JudgeTest, AnAccountIsLinkedMovedAndClosedFromAnyNetwork) {
  Json::Value account = json("{'confirm_type':1,'confirm_id':'mina','market_id':1,'server_num':2}");
  account["account_id"] = player["account_id"];
  Json::Value session = account, device = account;
  session["user_key"] = player["user_key"];
  device["device_id"] = "phone";
  device["app_version"] = "1.0.0";
  EXPECT_EQ(1, resultOf("user_connect_check.php", device));
  change("UPDATE accounts SET login_from = 'the house'");
  for (const char* endpoint :
       {"user_cover_confirm.php", "user_overlap_confirm.php", "user_server_move.php"}) {
    EXPECT_EQ(0, resultOf(endpoint, account)) << endpoint;
    EXPECT_NE(0, resultOf(endpoint, session)) << endpoint;
    EXPECT_NE(0, resultOf(endpoint, device)) << endpoint;
  }
  EXPECT_EQ(0, resultOf("user_sign_out.php", account));
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(1, resultOf("user_sign_out.php", session)) << "an answer may get lost";
}

// Friends on a platform know each other's ids.
TEST_F(JudgeTest, AnIdOpensAnAccountOnlyForWhomThePlatformHasSignedIn) {
  const std::string key = readStoreKey(options.dataDirectory);
  Json::Value google =
      json("{'confirm_type':1,'confirm_id':'mina','market_id':1,'app_version':'1.0.0','language_type':2}");
  for (const char* name : {"account_id", "user_id", "user_key"}) google[name] = player[name];
  google["confirm_proof"] = proveSignIn(key, 1, "mina", now);
  EXPECT_EQ(1, resultOf("user_cover_confirm.php", google));
  EXPECT_EQ(player["user_id"], ask("user_login.php", google)["user_id"]);
  const std::string wrong[] = {"", proveSignIn(key, 1, "theo", now), proveSignIn(key, 3, "mina", now),
                               proveSignIn("other key", 1, "mina", now),
                               proveSignIn(key, 1, "mina", now - 100'000)};
  for (const std::string& proof : wrong) {
    google["confirm_proof"] = proof;
    EXPECT_EQ(8, resultOf("user_login.php", google)) << proof;
    for (const char* endpoint : {"user_cover_confirm.php", "user_overlap_confirm.php"})
      EXPECT_EQ(0, resultOf(endpoint, google)) << proof;
  }
}

// An answer is kept in case it gets lost.
TEST_F(JudgeTest, KeptAnswersFillNoDiskAndAreClearedBitByBit) {
  const auto keep = [&](Json::Value whose, int count, int bytes, int64_t until) {
    whose["count"] = count;
    whose["half"] = bytes / 2;
    whose["until"] = Json::Int64(until);
    db.change(
        "WITH RECURSIVE many(no) AS (SELECT 1 UNION ALL SELECT no + 1 FROM many LIMIT :count) "
        "INSERT INTO answers SELECT :user_id, 'get_info.php', no, hex(zeroblob(:half)), :until - no FROM "
        "many",
        whose);
  };
  const std::string field = "{" + thing(10000) + "}";
  keep(player, 90, 15'000, now);
  const Json::Value first = send("harvest_material.php", field), asked = last;
  EXPECT_GT(100'000,
            row("SELECT sum(length(answer)) AS n FROM answers WHERE user_id = :user_id")["n"].asInt());
  EXPECT_EQ(first, ask("harvest_material.php", asked));

  const Json::Value theo = newPlayer("Theo");
  // A look at a farm is long, and hundreds of players are made up easily.
  EXPECT_EQ(1, result("visit_user.php", "{'from':1,'buddy_id':" + theo["user_id"].asString() + "}"));
  EXPECT_FALSE(db.has("SELECT 1 FROM answers WHERE endpoint = 'visit_user.php'", player));
  const auto left = [&] {
    return db.row("SELECT count(*) AS n FROM answers WHERE user_id = :user_id AND key > 0", theo)["n"]
        .asInt();
  };
  keep(theo, 1000, 2, now - 7 * 60 * 60);
  send("harvest_material.php", field);
  EXPECT_LT(500, left()) << "everybody waits meanwhile";
  for (int i = 0; i < 20; ++i) {
    now += 10;
    send("harvest_material.php", field);
  }
  EXPECT_EQ(0, left());
}

TEST_F(JudgeTest, ACrewLeavesTheNeighboursDishToOthers) {
  const std::string olive = "'buddy_id':" + home["buddy_list"][0]["buddy_id"].asString();
  db.change("UPDATE things SET start_time = :now, end_time = :now + 900 WHERE object_no = 90030",
            json("{'now':" + std::to_string(now) + "}"));
  const auto stove = [&](const char* field) {
    home = send("visit_user.php", "{" + olive + ",'from':1}");
    for (const Json::Value& each : home["store_f_list"]) {
      if (number(each["object_no"]) == 90030) return number(each[field]);
    }
    return int64_t{-1};
  };
  stove("object_state");
  const std::string offer = "{" + thing(90030) + "," + olive + "}";
  EXPECT_EQ(1, result("request_crew.php", offer));
  const int64_t end = now + 20 + 300;
  now += 60;
  EXPECT_EQ(end, stove("grow_end_time"));
  const Json::Value mina = player;
  player = newPlayer("Theo");
  EXPECT_EQ(1, stove("care_state"));
  EXPECT_EQ(1, result("request_crew.php", offer));
  now += 300;
  EXPECT_EQ(1, stove("object_state"));  // his crew is still at work
  player = mina;
  EXPECT_EQ(220, number(send("get_notify.php")["complete_list"][0]["gold"]));
  EXPECT_EQ(2, stove("object_state"));
  EXPECT_EQ(2, result("request_crew.php", offer)) << "once for each dish";
  now += 1200;
  stove("object_state");  // the next one is on
  EXPECT_EQ(0, db.row("SELECT count(*) AS n FROM helps WHERE kind = 2")["n"].asInt());
}

TEST_F(JudgeTest, NobodyLivesOnFriendsHeMadeUp) {
  const std::string olive = home["buddy_list"][0]["buddy_id"].asString();
  home = send("visit_user.php", "{'buddy_id':'" + olive + "','from':1}");
  const std::string field = "{" + thing(20000) + ",'buddy_id':'" + olive + "'}";
  int found = 0;
  for (int i = 0; i < 200; ++i) {
    change("DELETE FROM cares WHERE helper_id = :user_id");  // each time another friend
    change("DELETE FROM helps WHERE helper_id = :user_id");
    const Json::Value help = send("request_care.php", field);
    EXPECT_EQ(1, number(help["result"]));
    found += number(help["results"]["reward_item"]) >= 0;
  }
  EXPECT_EQ(150, found);
}

TEST_F(JudgeTest, TheRestaurantIsBuiltAndNotBoughtOff) {
  change("INSERT INTO missions VALUES (:user_id, 1005, 1, 0)");
  EXPECT_EQ(0, number(send("get_mission_info.php", "{'mission_no':1005}")["coupon"]));
  EXPECT_EQ(0, result("instantly_mission.php", "{'mission_no':1005}"));
  // Who could do it once finds the building on the farm.
  change("UPDATE missions SET state = 3 WHERE user_id = :user_id AND mission_no = 1005");
  for (int i = 0; i < 2; ++i) {
    enter();
    int restaurants = 0;
    for (const Json::Value& object : home["farm_o_list"]) restaurants += number(object["object_no"]) == 60000;
    EXPECT_EQ(1, restaurants);
  }
}

}  // namespace
