// The server as judge: who reports, presses or asks faster than the clock allows gains nothing, and who plays
// honestly over a slow network loses nothing.
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <set>
#include <thread>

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

  // Somebody at the server's door, from one house or another, who says this and waits.
  int callFrom(uint32_t house, const std::string& words) {
    const int caller = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in from{}, to{};
    from.sin_family = to.sin_family = AF_INET;
    from.sin_addr.s_addr = htonl(INADDR_LOOPBACK + house);
    to.sin_port = htons(static_cast<uint16_t>(server.port()));
    to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(0, bind(caller, reinterpret_cast<sockaddr*>(&from), sizeof from));
    EXPECT_EQ(0, connect(caller, reinterpret_cast<sockaddr*>(&to), sizeof to));
    ::send(caller, words.data(), words.size(), MSG_NOSIGNAL);
    return caller;
  }
  // Be it that nobody listens any more.
  static bool isToldSomething(int caller) {
    pollfd line{caller, POLLIN, 0};
    return poll(&line, 1, 0) == 1;
  }
  static std::string post(const std::string& endpoint, const std::string& body) {
    return "POST /" + endpoint + " HTTP/1.1\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           body;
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
  std::vector<Json::Value> crowd;
  const auto crowdComes = [&](int level) {
    for (int i = 0; i < 27; ++i) {
      ++now;
      crowd.push_back(newPlayer("P" + std::to_string(crowd.size())));
      crowd.back()["level"] = level;
      db.change("UPDATE players SET level = :level, created = 0 WHERE user_id = :user_id", crowd.back());
      EXPECT_EQ(1, add(crowd.back()));
    }
  };
  fiftyFriendsOfMina("school", false);
  EXPECT_EQ(1, add(newPlayer("Ann")));
  crowdComes(1);
  EXPECT_EQ(76u, friendsOfMina().size());  // Olive, and strangers in one half of the list
  EXPECT_EQ(1u, friendsOfMina().count("P26"));

  // Neither an old friend nor who has been answered gives way to a crowd, nor who comes from elsewhere.
  const Json::Value ben = newPlayer("Ben"), zoe = newPlayer("Zoe");
  EXPECT_EQ(1, add(ben));
  change("UPDATE accounts SET login_from = 'his house' WHERE account_id = :account_id");
  EXPECT_EQ(1, add(zoe));
  EXPECT_EQ(2, byMina("newmsg_write.php", "buddy_id", zoe));
  EXPECT_EQ(1, byMina("visit_user.php", "buddy_id", crowd[5]));
  change("UPDATE players SET level = 2, created = 0");
  const Json::Value gus = newPlayer("Gus");  // the newest, but he has played
  EXPECT_EQ(1, add(gus));
  db.change("UPDATE players SET level = 3, created = 0 WHERE user_id = :user_id", gus);
  crowdComes(2);
  const Json::Value guest = newPlayer("Guest");
  db.change("UPDATE players SET level = 9 WHERE user_id = :user_id", guest);  // within a minute, by medals
  EXPECT_EQ(0, add(guest)) << "who has played less than any of them";
  const std::set<std::string> friends = friendsOfMina();
  EXPECT_EQ(78u, friends.size());
  for (const char* name : {"Olive", "Ann", "Ben", "Zoe", "Gus", "P5"})
    EXPECT_EQ(1u, friends.count(name)) << name;

  // The whole list is for whom she chooses.
  fiftyFriendsOfMina("club", true);
  for (int i = 28; i < 50; ++i) EXPECT_EQ(1, byMina("newbuddy_add.php", "buddy_id", crowd[i]));
  EXPECT_EQ(150u, friendsOfMina().size());
  EXPECT_EQ(1, byMina("newbuddy_add.php", "buddy_id", crowd[50]));
  EXPECT_EQ(150u, friendsOfMina().size());

  EXPECT_EQ(1, byMina("newbuddy_delete.php", "buddy_id", crowd[0]));
  EXPECT_EQ(0, add(crowd[0]));
  // In the game it is a full list: any other refusal would make it load anew.
  change(("INSERT INTO deeds VALUES (:user_id, 'HELPED_BY', " + mina["user_id"].asString() + ", 1)").c_str());
  EXPECT_EQ(4, result("add_buddy.php", toMina));
  EXPECT_EQ(1, byMina("newbuddy_add.php", "buddy_id", crowd[0]));  // who has thought better of it
  EXPECT_EQ(1, byMina("newbuddy_delete.php", "buddy_id", crowd[1]));
  EXPECT_EQ(1, byMina("newmsg_block.php", "target_id", crowd[52]));
  EXPECT_EQ(0, add(crowd[52]));
}

// Whoever makes up players may wait until their levels count. A carrier's players are no crowd: they have
// begun on many days.
TEST_F(JudgeTest, ACrowdFindsOnlyItsOwnPlaces) {
  const std::string toMina = "{'buddy_id':" + player["user_id"].asString() + "}", sixty = R"(
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 60) )";
  db.change((sixty +
             "INSERT INTO accounts (account_id, login_from, made_from) SELECT i, 'carrier', 'carrier' FROM n")
                .c_str());
  db.change((sixty +
             "INSERT INTO players (account_id, server_num, created, level) SELECT i, 1, i * 86400, 4 FROM n")
                .c_str());
  db.change(
      "INSERT INTO friends (user_id, buddy_id, is_chosen) SELECT :user_id, user_id, 0 FROM players WHERE "
      "level = 4",
      player);
  const Json::Value mina = player;
  const auto expectSixty = [&] {
    const Json::Value others = db.row(
        "SELECT count(*) AS n FROM friends JOIN players ON players.user_id = buddy_id "
        "WHERE friends.user_id = :user_id AND level = 4",
        mina);
    EXPECT_EQ(60, others["n"].asInt());
  };
  for (int i = 0; i < 20; ++i) {
    player = newPlayer("P" + std::to_string(i));
    db.change("UPDATE players SET level = 9, created = 0 WHERE user_id = :user_id", player);
    EXPECT_EQ(1, result("newbuddy_add.php", toMina));
  }
  expectSixty();
  db.change(
      "UPDATE accounts SET login_from = 'their house', made_from = 'their house' WHERE made_from LIKE "
      "'127%'");
  player = newPlayer("Eve");
  EXPECT_EQ(1, result("newbuddy_add.php", toMina)) << "who is new finds room, too";
  expectSixty();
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
  for (const char* name : {"account_id", "user_id"}) google[name] = player[name];
  EXPECT_EQ(1, resultOf("user_overlap_confirm.php", google)) << "some platform layers know no proofs";
  // The first proof changes the lock: whoever had tied a game to the id holds it no more, by none of his
  // ways.
  Json::Value thief = google;
  thief["confirm_type"] = 3;
  thief["confirm_id"] = "thief";
  thief["device_id"] = "thief's";
  thief["from"] = 1;
  EXPECT_EQ(1, resultOf("user_overlap_confirm.php", thief));
  EXPECT_EQ(1, resultOf("user_connect_check.php", thief));
  google["confirm_proof"] = proveSignIn(key, 1, "mina", now);
  const Json::Value mina = ask("user_login.php", google);
  EXPECT_EQ(player["user_id"], mina["user_id"]);
  EXPECT_EQ(99, result("get_notify.php"));
  EXPECT_EQ(0, resultOf("login.php", thief));
  EXPECT_EQ(8, resultOf("user_connect_check.php", thief)) << "the owner's other device signs in again";
  EXPECT_EQ(2, resultOf("user_login.php", thief));
  EXPECT_EQ(0, resultOf("user_overlap_confirm.php", google));
  google["account_id"] = mina["account_id"];
  EXPECT_EQ(1, resultOf("user_overlap_confirm.php", google));
  EXPECT_EQ(mina["account_id"], ask("user_login.php", google)["account_id"]);

  const std::string wrong[] = {"", proveSignIn(key, 1, "theo", now), proveSignIn(key, 3, "mina", now),
                               proveSignIn("other key", 1, "mina", now),
                               proveSignIn(key, 1, "mina", now - 100'000)};
  for (const std::string& proof : wrong) {
    google["confirm_proof"] = proof;
    EXPECT_EQ(8, resultOf("user_login.php", google)) << proof;
    EXPECT_EQ(0, resultOf("user_overlap_confirm.php", google)) << proof;
  }

  // Nor does a game wait for her that a friend began in her name.
  Json::Value jun = profile("Jun");
  jun["confirm_type"] = 1;
  jun["confirm_id"] = "jun";
  const Json::Value friends = ask("user_sign_up.php", jun);
  EXPECT_EQ(1, number(friends["result"]));
  jun["confirm_proof"] = proveSignIn(key, 1, "jun", now);
  const Json::Value juns = ask("user_sign_up.php", jun);
  EXPECT_EQ(1, number(juns["result"]));
  EXPECT_NE(friends["account_id"], juns["account_id"]);

  // Who was barred with somebody else's id keeps nobody out but himself.
  google["confirm_id"] = "sora";
  EXPECT_EQ(1, resultOf("user_overlap_confirm.php", google));
  change("UPDATE accounts SET state = 1");
  EXPECT_EQ(4, resultOf("user_login.php", google));
  google["confirm_proof"] = proveSignIn(key, 1, "sora", now);
  EXPECT_EQ(2, resultOf("user_login.php", google));
}

// Whoever knows an id can tie a game to it, until its owner has proven it: Mal one with a bad name to Ben's,
// who has never played, and Ella, whose first phone knew no proofs, her own.
TEST_F(JudgeTest, WhoIsFirstProvenSaysWhetherTheTiedGameIsHis) {
  const std::string key = readStoreKey(options.dataDirectory);
  const auto signIn = [&](const std::string& id, const Json::Value& ownGame) {
    Json::Value google = json("{'confirm_type':1,'market_id':1,'app_version':'1.0.0','language_type':2}");
    google["confirm_id"] = id;
    google["confirm_proof"] = proveSignIn(key, 1, id, now);
    if (!ownGame.isNull()) google["own_game"] = ownGame;
    return google;
  };
  const auto tie = [&](const std::string& id, const std::string& nickname) {
    player = newPlayer(nickname);
    Json::Value claim = signIn(id, {});
    claim.removeMember("confirm_proof");
    claim["account_id"] = player["account_id"];
    EXPECT_EQ(1, resultOf("user_overlap_confirm.php", claim));
    return player["user_id"];
  };
  constexpr int kIsItYours = 9;
  const Json::Value ellas = tie("ella", "Ella"), ninas = tie("nina", "Nina"), mals = tie("ben", "BenIsSilly");
  for (int i = 0; i < 2; ++i) {  // who does not answer is asked again
    const Json::Value question = ask("user_login.php", signIn("ben", "0"));
    EXPECT_EQ(kIsItYours, number(question["result"]));
    EXPECT_EQ("BenIsSilly", question["nickname"].asString());
    EXPECT_EQ(mals, question["user_id"]);
  }
  EXPECT_EQ(kIsItYours, resultOf("user_login.php", signIn("ella", mals)))
      << "she has said it of another game";
  for (int i = 0; i < 2; ++i)  // an answer may get lost
    EXPECT_EQ(ellas, ask("user_login.php", signIn("ella", ellas))["user_id"]);
  EXPECT_EQ(ninas, ask("user_login.php", signIn("nina", {}))["user_id"]) << "an older game cannot ask";

  Json::Value ben = signIn("ben", {});
  const Json::Value about = profile("Ben");
  for (const std::string& name : about.getMemberNames())
    if (!ben.isMember(name)) ben[name] = about[name];
  EXPECT_EQ(7, resultOf("user_sign_up.php", ben)) << "it might be his: he has not been asked";
  tie("ben", "BenIsDumb");  // meanwhile
  ben["begins_anew"] = 1;
  const Json::Value bens = ask("user_sign_up.php", ben);
  EXPECT_EQ(1, number(bens["result"]));
  EXPECT_EQ(bens["account_id"], ask("user_sign_up.php", ben)["account_id"]);
  EXPECT_EQ(bens["account_id"], ask("user_login.php", signIn("ben", "0"))["account_id"]);
  EXPECT_EQ(1, result("get_notify.php")) << "who tied his game to it plays on";
}

// As long as nobody has proven it, an id opens the game to everybody who knows it.
TEST_F(JudgeTest, WhoLinksWithAProofIsAloneInTheGame) {
  Json::Value mina =
      json("{'confirm_type':1,'confirm_id':'mina','market_id':1,'app_version':'1.0.0','language_type':2}");
  for (const char* name : {"account_id", "user_key"}) mina[name] = player[name];
  EXPECT_EQ(1, resultOf("user_cover_confirm.php", mina));
  Json::Value thief = mina;
  thief["account_id"] = ask("user_login.php", mina)["account_id"];
  EXPECT_EQ(1, resultOf("user_connect_check.php", thief));
  mina["confirm_proof"] = proveSignIn(readStoreKey(options.dataDirectory), 1, "mina", now);
  const Json::Value linked = ask("user_cover_confirm.php", mina);
  EXPECT_EQ(1, number(linked["result"]));
  EXPECT_EQ(8, resultOf("user_connect_check.php", thief));
  EXPECT_EQ(1, result("get_notify.php")) << "she plays on";
  mina["account_id"] = linked["account_id"];
  EXPECT_EQ(1, resultOf("user_connect_check.php", mina));

  // Nor does anybody else learn whose id it is.
  thief = newPlayer("Theo");
  for (const char* name : {"confirm_type", "confirm_id", "market_id"}) thief[name] = mina[name];
  EXPECT_FALSE(ask("user_cover_confirm.php", thief).isMember("nickname"));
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

// However dear their stoves are, and however soon coupons finish the dishes.
TEST_F(JudgeTest, NoCrewLivesOnFriendsHeMadeUp) {
  const Json::Value mina = player, theo = newPlayer("Theo");
  Json::Value both = mina;
  both["theo"] = theo["user_id"];
  db.change("INSERT INTO friends (user_id, buddy_id) VALUES (:user_id, :theo), (:theo, :user_id)", both);
  db.change("INSERT INTO things (user_id, object_no, x, y) VALUES (:theo, 110080, 9, 9)", both);
  server.command("give coupon 1000");
  const auto theos = [&](int no) {
    both["no"] = no;
    const Json::Value key =
        db.row("SELECT object_key FROM things WHERE user_id = :theo AND object_no = :no", both)["object_key"];
    return "{'object_no':" + std::to_string(no) + ",'object_key':" + key.asString() +
           ",'buddy_id':" + theo["user_id"].asString() + "}";
  };
  const std::string stove = theos(110080), field = theos(10000);
  const auto cookTogether = [&]() -> int64_t {  // what Mina's crew brings home
    both["now"] = Json::Int64(now);
    db.change("UPDATE things SET start_time = :now, end_time = :now + 30600 WHERE object_no = 110080", both);
    player = mina;
    if (result("request_crew.php", stove) != 1) return 0;
    player = theo;
    EXPECT_EQ(1, result("accept_crew.php", stove));
    EXPECT_EQ(1, result("instantly_cook.php", stove));
    player = mina;
    return number(send("get_notify.php")["complete_list"][0]["gold"]);
  };
  constexpr int best = 3720, aDay = 180'000;  // wages, for a crew, and as four hours of play bring
  for (const int day : {1, 2}) {
    int64_t wages = 0;
    for (int i = 0; i < 50; ++i) wages += cookTogether();
    EXPECT_GE(wages, 20 * best) << "day " << day;
    EXPECT_LE(wages, aDay) << "day " << day;
    EXPECT_EQ(6, result("request_crew.php", stove)) << "the game says: tomorrow again";
    now += 86400;
  }

  // Nor does Theo have them all in his restaurant, or on his farm. Each time it is another friend.
  int cooks = 0, cares = 0;
  for (; cooks < 150 && cookTogether() > 0; ++cooks) db.change("DELETE FROM deeds WHERE deed = 'WAGES_ON'");
  EXPECT_EQ(100, cooks);
  for (player = mina; cares < 400 && result("request_care.php", field) == 1; player = mina) {
    player = theo;
    cares += result("accept_care.php", field);
    db.change("DELETE FROM helps");
    db.change("DELETE FROM cares");
  }
  EXPECT_EQ(300, cares);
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

// More callers than there is room for, who say next to nothing: others are heard, and the end waits for none.
TEST_F(JudgeTest, SlowCallersKeepNobodyWaiting) {
  options.patience = std::chrono::hours(1);
  server.stop();
  ASSERT_TRUE(server.start(options));
  std::vector<int> callers;
  for (size_t i = 0; i < 800; ++i) callers.push_back(callFrom(0, std::string("POST", i % 5)));
  for (int i = 0; i < 3; ++i) EXPECT_EQ(1, result("get_notify.php"));
  server.stop();
  for (const int caller : callers) close(caller);
}

// Two houses have taken all places and wait for their answers.
TEST_F(JudgeTest, BusyCallersLeaveAPlaceToOthers) {
  server.setFault("get_clause_term.php", LocalServer::Fault::Late, std::chrono::seconds(20));
  const std::string question = post("get_clause_term.php", frame("{\"language_type\":1}"));
  std::vector<int> callers;
  for (uint32_t i = 0; i < 600; ++i) callers.push_back(callFrom(1 + i % 2, question));
  for (int i = 0; i < 3; ++i) EXPECT_EQ(1, result("get_notify.php"));
  for (const int caller : callers) close(caller);
}

// Three questions are at work, the others have left before it was their turn. To read one takes a while.
TEST_F(JudgeTest, NobodyWaitsForACrowdThatHasGone) {
  constexpr int kCrowd = 150;
  Json::Value message = player;
  message["text"] = "Hi";
  message["buddy_id"] = newPlayer("Theo")["user_id"];
  for (Json::ArrayIndex i = 0; i < 4'000; ++i) message["of no use"][i] = 0.5;
  const std::string question = frame(writeJson(message));
  const clock_t idle = clock();
  ASSERT_TRUE(readRequestFrame(question));
  const clock_t begun = clock();
  db.begin();
  std::vector<int> callers;
  for (int i = 0; i < kCrowd; ++i) callers.push_back(callFrom(0, post("newmsg_write.php", question)));
  for (const int caller : callers) close(caller);
  sleep(3);
  db.end(false);
  EXPECT_EQ(1, result("get_notify.php"));
  EXPECT_LT(clock() - begun, kCrowd * (begun - idle)) << "the server has read what nobody waits for";
  const Json::Value written = db.row("SELECT count(*) AS n FROM messages");
  EXPECT_LT(written["n"].asInt(), kCrowd);
}

// Three are looked for at once. Who waits for the others has left before it was their turn.
TEST_F(JudgeTest, NobodyLooksForPhotosThatNobodyWaitsFor) {
  constexpr int kPhotos = 10, kAtOnce = 3;
  std::atomic<bool> isBusy = false, isOver = false;
  options.clock = [&] {
    for (isBusy = true; !isOver;) usleep(1000);
    return now.load();
  };
  server.stop();
  ASSERT_TRUE(server.start(options));
  std::vector<int> callers = {callFrom(0, post("get_clause_term.php", frame("{\"language_type\":1}")))};
  while (!isBusy) usleep(1000);
  for (int i = 0; i < kPhotos; ++i) {
    callers.push_back(callFrom(1, "GET /photo/large.png HTTP/1.1\r\n\r\n"));
    shutdown(callers.back(), SHUT_WR);
  }
  const auto gone = [&callers] { return std::ranges::count_if(callers, isToldSomething); };
  for (int i = 0; i < 600 && gone() < kPhotos - kAtOnce; ++i) usleep(100'000);
  EXPECT_EQ(kPhotos - kAtOnce, gone());
  isOver = true;
  server.stop();
  for (const int caller : callers) close(caller);
}

// More lines than an address has wait for their turn, and each calls itself another player. More of them come
// while a player's game still speaks, and while it waits; it has a session, or starts on the player's device.
TEST_F(JudgeTest, WhoSharesAFullAddressIsLetIn) {
  constexpr size_t kLines = 400;
  options.patience = std::chrono::hours(1);
  server.stop();
  ASSERT_TRUE(server.start(options));
  player["device_id"] = "hers";
  enter();
  const std::string questions[] = {post("get_info.php", frame(writeJson(player))),
                                   post("get_clause_term.php", frame("{\"device_id\":\"hers\"}"))};
  std::vector<int> callers;
  const auto crowd = [&](size_t more) {
    Json::Value asker = player;
    for (size_t i = 0; i < more; ++i) {
      asker["device_id"] = asker["user_key"] = std::to_string(callers.size());
      callers.push_back(callFrom(0, post("get_info.php", frame(writeJson(asker)))));
    }
    while (std::ranges::count_if(callers, isToldSomething) < static_cast<long>(callers.size() - kLines))
      usleep(10'000);
  };
  db.begin();
  crowd(kLines + 50);
  std::vector<pollfd> ours;
  for (const std::string& question : questions) {
    callers.push_back(callFrom(0, question.substr(0, 40)));
    ours.push_back({callers.back(), POLLIN, 0});
  }
  crowd(20);
  for (size_t i = 0; i < ours.size(); ++i)
    ::send(ours[i].fd, questions[i].data() + 40, questions[i].size() - 40, MSG_NOSIGNAL);
  crowd(50);
  db.end(false);
  for (pollfd& answer : ours) {
    EXPECT_EQ(1, poll(&answer, 1, -1));
    char told[13] = "";
    recv(answer.fd, told, 12, MSG_DONTWAIT);
    EXPECT_STREQ("HTTP/1.1 200", told);
  }
  for (const int line : callers) close(line);
}

// Hundreds of lines that never come to a question, while a player's game waits for its turn.
TEST_F(JudgeTest, WhoHasAskedStaysBesideThoseWhoSayNothing) {
  constexpr int kLines = 400, kMore = 10;
  options.patience = std::chrono::hours(1);
  server.stop();
  ASSERT_TRUE(server.start(options));
  const std::string question = post("get_info.php", frame(writeJson(player)));
  std::vector<int> asked, silent;
  db.begin();
  for (int i = 0; i < 5; ++i) asked.push_back(callFrom(0, question));  // more than are at work at once
  for (int i = 0; i < kLines + kMore; ++i) silent.push_back(callFrom(0, "POST"));
  while (std::ranges::count_if(silent, isToldSomething) + std::ranges::count_if(asked, isToldSomething) <
         kMore + static_cast<long>(asked.size()))
    usleep(10'000);
  db.end(false);
  for (const int line : asked) {
    pollfd answer{line, POLLIN, 0};
    EXPECT_EQ(1, poll(&answer, 1, -1));
    char told[13] = "";
    recv(line, told, 12, MSG_DONTWAIT);
    EXPECT_STREQ("HTTP/1.1 200", told);
    close(line);
  }
  for (const int line : silent) close(line);
}

// Some of the crowd play, and the others are somebody new each time. The player's game asks three things at
// once, and somebody begins to play.
TEST_F(JudgeTest, NobodyWaitsForEverBesideACrowd) {
  constexpr int kNew = 20, kPlayers = 6, kMost = 600;
  std::atomic<int> crowd = 0, heard = 0;
  const auto isOver = [&] { return heard == 4 || crowd > kMost; };
  std::vector<std::thread> callers;
  const auto join = [&](const char* endpoint, const Json::Value& who) {
    callers.emplace_back([&, endpoint, question = who]() mutable {
      while (!isOver()) {
        question["device_id"] = ++crowd;
        ask(endpoint, question);
      }
    });
  };
  const auto begin = [&](const char* endpoint, const Json::Value& question) {
    callers.emplace_back([&, endpoint, question] {
      ask(endpoint, question);
      if (!isOver()) ++heard;
    });
  };
  std::vector<Json::Value> players;
  for (int i = 0; i < kPlayers; ++i) players.push_back(newPlayer("Theo" + std::to_string(i)));
  for (const Json::Value& other : players) join("get_info.php", other);
  for (int i = 0; i < kNew; ++i) join("get_clause_term.php", json("{'language_type':1}"));
  while (crowd < 100) usleep(1000);
  for (int i = 0; i < 3; ++i) begin("get_info.php", player);
  begin("get_clause_term.php", json("{'language_type':1}"));
  for (std::thread& caller : callers) caller.join();
  EXPECT_EQ(4, heard);
}

// What nobody wants is refused before it has come.
TEST_F(JudgeTest, NobodyWaitsForABodyThatIsOfNoUse) {
  std::string head = "GET /store.html HTTP/1.1\r\n";
  while (head.size() < 100'000) head += "a:b\r\n";
  const std::pair<std::string, std::string> questions[] = {
      {"POST /foo", "404"},
      {"POST /foo.php", "404"},
      {"PUT /login.php", "404"},
      {"DELETE /", "404"},
      {"GET /foo", "404"},
      {head + "a: b", "400"},
      {"POST /login.php HTTP/1.1\r\nContent-Encoding: gzip\r\na: b", "400"},
      {"POST /login.php HTTP/1.1\r\nContent-Type: multipart/form-data; boundary=x\r\na: b", "400"}};
  for (const auto& [line, status] : questions) {
    const int caller = callFrom(0, line + " HTTP/1.1\r\nContent-Length: 690000\r\n\r\ntag=1");
    pollfd answer{caller, POLLIN, 0};
    EXPECT_EQ(1, poll(&answer, 1, -1)) << line.substr(0, 20);
    char told[13] = "";
    recv(caller, told, 12, MSG_DONTWAIT);
    EXPECT_EQ("HTTP/1.1 " + status, told) << line.substr(0, 20);
    close(caller);
  }
}

// Some ways to pack an answer take the server a hundred times as long as others.
TEST_F(JudgeTest, AnswersArePackedTheQuickWayOnly) {
  const auto packed = [this](const std::string& wish) {
    const int caller = callFrom(0, "GET /store.html HTTP/1.1\r\nAccept-Encoding: " + wish + "\r\n\r\n");
    char head[1000] = "";
    recv(caller, head, sizeof head - 1, MSG_WAITALL);
    close(caller);
    return std::string(head).find("Content-Encoding: gzip") != std::string::npos ? "gzip"
           : std::string(head).find("Content-Encoding") != std::string::npos     ? "other"
                                                                                 : "plain";
  };
  EXPECT_STREQ("gzip", packed("gzip, br"));
  EXPECT_STREQ("plain", packed("br"));
}

// A house that reads neither answers nor photos loses most of them.
TEST_F(JudgeTest, UnreadAnswersFillNoMemory) {
  constexpr int kLong = 1'000'000;
  options.mostUnread = 3 * kLong;
  options.patience = std::chrono::hours(1);
  server.stop();
  ASSERT_TRUE(server.start(options));
  const Json::Value theo = newPlayer("Theo");
  player["buddy_id"] = theo["user_id"];
  change(
      "WITH RECURSIVE times(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM times LIMIT 500) "
      "INSERT INTO messages (from_id, to_id, msg_content, time) "
      "SELECT :buddy_id, :user_id, hex(zeroblob(1000)), 0 FROM times");
  change("INSERT INTO photos VALUES ('large.png', hex(zeroblob(500000)))");
  std::vector<pollfd> callers;
  for (int i = 0; i < 12; ++i) {
    Json::Value request = player;
    request["count"] = 500;
    request["key"] = ++key;
    callers.push_back({callFrom(0, i % 2 ? "GET /photo/large.png HTTP/1.1\r\n\r\n"
                                         : post("newmsg_list.php", frame(writeJson(request)))),
                       POLLIN, 0});
  }
  while (poll(callers.data(), callers.size(), -1) < static_cast<int>(callers.size())) usleep(100'000);
  int whole = 0;
  std::vector<char> piece(1 << 16);
  for (const pollfd& caller : callers) {
    ssize_t length = 0;
    for (ssize_t count; (count = recv(caller.fd, piece.data(), piece.size(), 0)) > 0;) length += count;
    whole += length >= kLong;
    close(caller.fd);
  }
  EXPECT_GE(whole, 1);
  EXPECT_LE(whole, 3);
}

}  // namespace
