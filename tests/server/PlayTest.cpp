// Sends the game's requests as the game does.
#include "PlayTest.h"

#include "Classes/core/Rules.h"
#include "server/Database.h"

namespace {

TEST_F(PlayTest, FirstMinutesOnTheFarm) {
  EXPECT_EQ(700, number(home["gold"]));
  EXPECT_EQ(2u, home["farm_f_list"].size());

  Json::Value harvest = send("harvest_material.php", "{" + thing(10000) + ",'care_state':1}");
  EXPECT_EQ(6, number(harvest["results"]["material_count"]));
  EXPECT_EQ(now + 60, number(harvest["results"]["end_time"]));
  EXPECT_EQ(Ok, number(harvest["pickup"]["result"]));
  // A request that is repeated after a lost answer brings no second harvest.
  EXPECT_EQ(harvest, ask("harvest_material.php", last));
  EXPECT_EQ(Refused, result("harvest_material.php", "{" + thing(10000) + ",'care_state':1}"));
  now += 30;
  EXPECT_EQ(3, number(send("harvest_material.php", "{" + thing(10000) + "}")["results"]["material_count"]));

  EXPECT_EQ(Ok, result("object_install.php", spot(20000, 0, 8, 8)));
  EXPECT_EQ(Refused, result("object_install.php", spot(20000, 0, 9, 9)));    // the place is taken
  EXPECT_EQ(Refused, result("object_install.php", spot(20000, 0, 16, 3)));   // outside the farm
  EXPECT_EQ(Refused, result("object_install.php", spot(10010, 0, 15, 15)));  // sold from level 3 on
  EXPECT_EQ(Refused, result("object_install.php", spot(60000, 0, 15, 15)));  // a restaurant needs a mission
  enter();
  EXPECT_EQ(600, number(home["gold"]));
  EXPECT_EQ(9, number(home["material1"]));
  EXPECT_EQ(3u, home["farm_f_list"].size());

  // Six pieces are ripe, but the barn has room for two. The other four stay until it has more room.
  const auto harvested = [&] {
    return number(send("harvest_material.php", "{" + thing(10000) + "}")["results"]["material_count"]);
  };
  now += 60;
  db.change(R"(UPDATE players SET material2 = (SELECT sum(volume) FROM placed
      WHERE placed.user_id = players.user_id AND installed) - material1 - 2 WHERE user_id = :user_id)",
            player);
  EXPECT_EQ(2, harvested());
  db.change("UPDATE players SET material2 = 0 WHERE user_id = :user_id", player);
  EXPECT_EQ(4, harvested());
}

TEST_F(PlayTest, CookSellAndCollect) {
  EXPECT_EQ(Refused, result("start_cook.php", "{" + thing(90000) + "}"));  // there is no chicken to cook yet
  send("harvest_material.php", "{" + thing(10000) + "}");
  Json::Value cooking = send("start_cook.php", "{" + thing(90000) + "}");
  EXPECT_EQ(now + 45, number(cooking["end_time"]));
  EXPECT_EQ(Refused, result("harvest_food.php", "{" + thing(90000) + "}"));
  now += 45;
  Json::Value dish = send("harvest_food.php", "{" + thing(90000) + "}");
  EXPECT_EQ(Ok, number(dish["result"]));
  const std::string shelf = "'object_key':" + dish["results"]["stand_key"].asString() + ",'object_no':120000";
  EXPECT_EQ(thing(120000), shelf);

  now += 30;
  auto report = [&](int left, int sold) {
    send("sell_save.php", "{'food_list':[{" + shelf + ",'food_count':" + std::to_string(left) +
                              ",'sales_volume':" + std::to_string(sold) + ",'tip_count':1}]}");
  };
  report(9, 3);
  report(0, 12);  // more than guests can have eaten
  Json::Value income =
      send("sales_settlement.php", "{" + shelf + ",'food_id':201,'food_count':4,'tip_count':1}");
  // The server pays for three servings from the first report and five from the second.
  EXPECT_EQ(8 * 20 + 2, number(income["add_gold"]));
  EXPECT_EQ(income, ask("sales_settlement.php", last));
  enter();
  report(number(home["store_o_list"][0]["goods_count"]), 4);  // a late report from before the settlement
  Json::Value again =
      send("sales_settlement.php", "{" + shelf + ",'food_id':201,'food_count':0,'tip_count':0}");
  EXPECT_EQ(Ok, number(again["result"]));
  EXPECT_EQ(0, number(again["add_gold"]));
}

TEST_F(PlayTest, MissionsLeadToTheRestaurant) {
  const auto begin = [&](int no) {
    EXPECT_EQ(Ok, result("start_mission.php", "{'mission_no':" + std::to_string(no) + "}")) << no;
  };
  const auto finish = [&](int no) {
    const std::string mission = "{'mission_no':" + std::to_string(no) + "}";
    begin(no);
    EXPECT_EQ("2", send("get_mission_info.php", mission)["state"].asString()) << no;
    Json::Value done = send("get_complete_mission.php");
    EXPECT_EQ(no, number(done["mission_no"]));
    return done;
  };
  EXPECT_EQ(0, number(send("get_notify.php")["mission_count"]));
  begin(1001);
  EXPECT_EQ(2, result("get_complete_mission.php"));
  Json::Value harvest = send("harvest_material.php", "{" + thing(10000) + "}");
  EXPECT_EQ(1, number(harvest["pickup"]["mission_count"]));
  EXPECT_EQ("1002", finish(1001)["mission_list"][0].asString());
  EXPECT_EQ(Ok, result("object_install.php", spot(20000, 0, 8, 8)));
  finish(1002);
  EXPECT_EQ(Ok, result("object_install.php", spot(60000, 0, 15, 15)));
  EXPECT_EQ(Refused, result("object_install.php", spot(60000, 0, 15, 9)));  // a player has one restaurant
  EXPECT_EQ("1006", finish(1005)["mission_list"][0].asString());
  begin(1006);
  send("start_cook.php", "{" + thing(90000) + "}");
  now += 45;
  send("harvest_food.php", "{" + thing(90000) + "}");
  finish(1006);
  begin(1007);
  now += 60;
  const std::string sales =
      "{'food_list':[{" + thing(120000) + ",'food_count':4,'sales_volume':8,'tip_count':0}]}";
  EXPECT_EQ(Ok, result("sell_save.php", sales));
  EXPECT_EQ(2u, finish(1007)["mission_list"].size());
  enter();
  const Json::Value missions = home["mission_list"];
  ASSERT_EQ(3u, missions.size());  // two opened by mission 1007, and one by mission 1006
  for (int read : {0, 1}) begin(number(missions[read]["mission_no"]));
  enter();
  EXPECT_EQ(missions[2]["mission_no"], home["mission_list"][0]["mission_no"]) << "unread, so at the top";
}

TEST_F(PlayTest, FriendsHelpEachOther) {
  Json::Value mina = player, farm = home;
  EXPECT_EQ(1u, home["promotion_list"].size());
  ASSERT_EQ(1u, home["buddy_list"].size());
  const std::string olive = home["buddy_list"][0]["buddy_id"].asString();

  Json::Value visit = send("visit_user.php", "{'buddy_id':'" + olive + "','from':1}");
  EXPECT_EQ("Olive", visit["buddy_nickname"].asString());
  EXPECT_GT(visit["store_b_list"].size(), 50u);
  Json::Value photos = send("get_photo.php", "{'user_list':[{'user_id':'" + olive + "','photo_date':0}]}");
  EXPECT_EQ("1", photos["photo_list"][0]["photo_isupdate"].asString());
  EXPECT_EQ(200, fetch(photos["photo_list"][0]["photo_img"].asString()).status);
  home = visit;
  const std::string field = "{" + thing(20000) + ",'buddy_id':'" + olive + "'}";
  Json::Value care = send("request_care.php", field);
  EXPECT_EQ("2", care["results"]["state"].asString());
  EXPECT_GE(number(care["results"]["reward_item"]), 1);
  EXPECT_EQ(2, result("request_care.php", field));
  EXPECT_EQ(3, result("request_care.php", "{" + thing(20010) + ",'buddy_id':'" + olive + "'}"));
  Json::Value offers = ask("get_request_info.php", json("{'key':1,'user_id':'" + olive + "'}"));
  EXPECT_EQ(player["user_id"], offers["care_list"][0]["buddy_id"]);
  now += 30;  // Olive has accepted the help
  visit = send("visit_user.php", "{'buddy_id':'" + olive + "','from':1}");
  int cared = 0;
  for (const Json::Value& plot : visit["farm_f_list"]) cared += plot["care_state"] == "3";
  EXPECT_EQ(1, cared);

  // Another player sees Mina's farm, but cannot harvest there.
  player = newPlayer("Jiho");
  enter();
  EXPECT_EQ(Ok, result("request_care.php", field)) << "Olive has work for everybody";
  visit = send("visit_user.php", "{'buddy_id':" + mina["user_id"].asString() + ",'from':1}");
  EXPECT_EQ(farm["farm_f_list"].size(), visit["farm_f_list"].size());
  home = farm;
  EXPECT_EQ(Refused, result("harvest_material.php", "{" + thing(10000) + "}"));
  EXPECT_EQ(
      0, result("request_care.php", "{" + thing(10000) + ",'buddy_id':" + mina["user_id"].asString() + "}"));
}

TEST_F(PlayTest, CrewsCookForFriends) {
  const Json::Value mina = player;
  player = newPlayer("Jiho");
  enter();
  const Json::Value jiho = player;
  Json::Value both;
  both["a"] = mina["user_id"];
  both["b"] = jiho["user_id"];
  db.change("INSERT INTO friends (user_id, buddy_id) VALUES (:a, :b), (:b, :a)", both);
  ASSERT_TRUE(server.command("give material 101 12"));
  ASSERT_TRUE(server.command("place 90030 5 2"));  // a burger bar cooks 15 minutes, or 5 with a crew
  ASSERT_TRUE(server.command("place 50010 8 4"));
  server.command("give material 102 24");

  auto as = [&](const Json::Value& who) {
    player = who;
    enter();
  };
  as(jiho);
  EXPECT_EQ("0", home["buddy_list"][1]["crew"].asString()) << "Mina is not cooking";
  as(mina);
  const std::string stove = thing(90030),
                    offer = "{" + stove + ",'buddy_id':" + mina["user_id"].asString() + "}";
  auto ofMina = [&](const std::string& endpoint) { return send(endpoint, "{" + stove + "}"); };
  EXPECT_EQ(Ok, number(ofMina("start_cook.php")["result"]));
  as(jiho);
  EXPECT_EQ("1", home["buddy_list"][1]["crew"].asString());
  Json::Value sent = send("request_crew.php", offer);
  EXPECT_EQ("1", sent["current_crew_count"].asString());
  EXPECT_EQ(2, result("request_crew.php", offer));
  EXPECT_EQ(Ok, result("cancel_crew.php", offer));
  EXPECT_EQ(Ok, result("request_crew.php", offer));
  as(mina);
  EXPECT_EQ("2", home["store_f_list"][1]["care_state"].asString());
  EXPECT_EQ("Jiho", home["store_f_list"][1]["care_nickname"].asString());
  EXPECT_EQ("1", ofMina("reject_crew.php")["state"].asString());
  as(jiho);
  EXPECT_EQ("Mina", send("get_notify.php")["reject_list"][0]["nickname"].asString());
  EXPECT_EQ(Ok, result("request_crew.php", offer));
  as(mina);
  Json::Value cooking = ofMina("accept_crew.php");
  EXPECT_EQ("3", cooking["state"].asString());
  EXPECT_EQ(now + 300, number(cooking["end_time"]));
  EXPECT_EQ(Ok, result("add_buddy.php", "{'buddy_id':" + jiho["user_id"].asString() + "}"));
  as(jiho);
  EXPECT_EQ("2", send("get_info.php")["crew_list"][0]["state"].asString());
  EXPECT_EQ(0u, send("get_notify.php")["complete_list"].size());
  now += 300;
  const int64_t gold = number(home["gold"]);
  Json::Value news = send("get_notify.php");
  EXPECT_EQ(220, number(news["complete_list"][0]["gold"]));
  EXPECT_GE(number(news["gold"]), gold + 220);
  as(mina);
  EXPECT_EQ(Ok, number(ofMina("harvest_food.php")["result"]));
}

// The game's clock is between 1 second ahead of the server's and 5 seconds behind it.
TEST_F(PlayTest, NobodyPaysMoreThanTheButtonSaid) {
  ASSERT_TRUE(server.command("give coupon 1000"));
  ASSERT_TRUE(server.command("place 90090 5 2"));
  constexpr int64_t kCrewTime = 9600, kWholeTime = 28800, kGold = 32 * 560;
  const auto finish = [&](int64_t shown) {
    return send("instantly_cook.php", "{" + thing(90090) + ",'coupon':" + std::to_string(shown) + "}");
  };
  const auto cook = [&](int64_t left) {
    db.change("UPDATE things SET start_time = 1, end_time = :end WHERE object_no = 90090",
              json("{'end':" + std::to_string(now + left) + "}"));
  };
  for (const int64_t border : {kCrewTime, kCrewTime * 10000 / kGold, int64_t{0}}) {
    for (int64_t left = border + 8; left > border - 8 && left > 0; --left) {
      for (int64_t behind = -1; behind <= 5; ++behind) {
        cook(left);
        enter();
        const int64_t seen = left + behind;
        const bool isLate = !rules::hasTimeForCrew(seen, kCrewTime);
        const int64_t shown = rules::priceOfDish(seen, isLate ? kCrewTime : kWholeTime, kGold);
        const Json::Value answer = finish(shown);
        EXPECT_EQ(Ok, number(answer["result"])) << left << " s left, " << behind << " s behind";
        EXPECT_LE(number(answer["coupon"]), shown) << left << " s left, " << behind << " s behind";
      }
    }
  }
  // A crew at work raises the price from 1 coupon to 2.
  cook(kCrewTime);
  db.change(
      "INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, start_time, end_time) "
      "SELECT 1, user_id, user_id, object_key, object_no, 1, 1, end_time FROM things WHERE object_no = "
      "90090");
  EXPECT_EQ(Refused, number(finish(1)["result"]));
  EXPECT_EQ(2, number(finish(2)["coupon"]));
}

TEST_F(PlayTest, CrewsArePaidHoweverLongThePlayerIsAway) {
  const auto sendCrewTo = [&](const char* neighbour) {
    Json::Value who;
    who["name"] = neighbour;
    const std::string buddy =
        "'buddy_id':" +
        db.row("SELECT user_id FROM players WHERE nickname = :name", who)["user_id"].asString() + "}";
    EXPECT_EQ(Ok, result("newbuddy_add.php", "{" + buddy));
    home = send("visit_user.php", "{'from':1," + buddy);
    for (const Json::Value& stove :  // tries each, since a dish that is nearly done takes no crew
         db.rows("SELECT object_no FROM placed JOIN players USING (user_id) WHERE nickname = :name AND "
                 "crewEnable",
                 who)) {
      if (result("request_crew.php", "{" + thing(stove["object_no"].asInt()) + "," + buddy) == Ok)
        return true;
    }
    return false;
  };
  EXPECT_TRUE(sendCrewTo("Wanda"));
  EXPECT_TRUE(sendCrewTo("Pablo"));
  enter();
  now += 24 * 60 * 60;
  const Json::Value work = db.row(
      "SELECT count(*) AS crews, sum(crewRewardGold) AS gold FROM helps JOIN fixedObjectT ON no = object_no");
  EXPECT_EQ(2, work["crews"].asInt());
  const Json::Value news = send("get_notify.php");
  ASSERT_EQ(1u, news["complete_list"].size());  // one entry for both crews
  EXPECT_EQ(work["gold"].asInt64(), number(news["complete_list"][0]["gold"]));
}

TEST_F(PlayTest, WhileThePlayerIsAway) {
  db.change(
      "INSERT INTO things (user_id, object_no, x, y) SELECT max(user_id), 60000, 9, 15 FROM players WHERE "
      "neighbour = 0");
  now += 60 * 60;
  enter();
  const Json::Value& shelf = home["store_o_list"][0];
  EXPECT_EQ("0", shelf["goods_count"].asString());
  EXPECT_EQ("6", shelf["sales_volume"].asString());
  EXPECT_GE(number(send("sales_settlement.php",
                        "{" + thing(120000) + ",'food_id':201,'food_count':6,'tip_count':0}")["add_gold"]),
            120);
  for (int day = 1; day <= 15; ++day) {  // the login above brought the first bonus
    now += 24 * 60 * 60;
    enter();
    EXPECT_EQ(std::to_string(day % 14 + 1), home["daily_count"].asString());
  }
  const Json::Value gold = home["gold"];
  enter();  // again, as after a lost answer: tells of the same bonus
  EXPECT_EQ("2", home["daily_count"].asString());
  EXPECT_EQ(gold, home["gold"]);
  send("get_notify.php");
  enter();
  EXPECT_EQ("0", home["daily_count"].asString());

  // A player who never leaves the game gets the day's bonus with get_notify.php.
  now += 24 * 60 * 60;
  const Json::Value news = send("get_notify.php");
  EXPECT_EQ("3", news["daily_count"].asString());
  EXPECT_TRUE(news.isMember("weather"));
  const Json::Value later = send("get_notify.php");
  EXPECT_EQ("0", later["daily_count"].asString());
  EXPECT_FALSE(later.isMember("weather"));
  enter();
  EXPECT_EQ("0", home["daily_count"].asString());
  EXPECT_EQ(later["gold"], home["gold"]);

  // In a time zone further west the last day comes again.
  now -= 24 * 60 * 60;
  enter();
  EXPECT_EQ("0", home["daily_count"].asString());
  now += 24 * 60 * 60;

  // One missed day does not end the series, two do.
  for (const auto& [days, bonus] : {std::pair{2, "4"}, {3, "1"}}) {
    now += days * 24 * 60 * 60;
    enter();
    EXPECT_EQ(bonus, home["daily_count"].asString());
  }
}

TEST_F(PlayTest, AFullBarnHoldsWhatThereWasLeastOf) {
  EXPECT_TRUE(server.command("place 60050 14 14"));
  EXPECT_TRUE(server.command("give material 101 52"));  // the barn holds 60
  now += 60;
  EXPECT_EQ(Ok, result("batch_harvest.php"));
  enter();
  EXPECT_EQ(6, number(home["material2"]));
  EXPECT_EQ(54, number(home["material1"]));

  // Room for one piece of twelve doesn't cost one of the day's harvests.
  constexpr int kBarnFull = 2;
  EXPECT_EQ(Ok, result("sell_material.php", "{'material_id':101,'sell_count':1}"));
  now += 60;
  EXPECT_EQ(kBarnFull, result("batch_harvest.php"));
}

TEST_F(PlayTest, EveryDecorationHasPresentsOfItsOwn) {
  const auto ponds = [this] {
    enter();
    std::vector<Json::Value> found;
    for (const Json::Value& thing : home["farm_o_list"])
      if (number(thing["object_no"]) == 80040) found.push_back(thing);
    return found;
  };
  const auto takes = [this](const Json::Value& pond) {
    return result("action_save.php",
                  "{'object_key':" + pond["object_key"].asString() + ",'object_no':80040}");
  };
  EXPECT_TRUE(server.command("place 80040 13 13"));
  EXPECT_TRUE(server.command("place 80040 9 15"));
  now += 700;
  ASSERT_EQ(2u, ponds().size());
  EXPECT_EQ(1, takes(ponds()[0]));
  now += 60;
  EXPECT_EQ(now - 60, number(ponds()[0]["bonus_time"]));
  EXPECT_EQ(now - 760, number(ponds()[1]["bonus_time"]));
  EXPECT_EQ(0, takes(ponds()[0]));
  EXPECT_EQ(1, takes(ponds()[1]));
}

TEST_F(PlayTest, ARatingBringsCouponsAndThanksOnce) {
  const auto thanks = [&] { return number(send("get_notify.php")["event1_coupon"]); };
  EXPECT_EQ(0, thanks());
  EXPECT_EQ(3, number(send("free_event1.php")["reward_coupon"]));
  EXPECT_EQ(3, thanks());
  EXPECT_EQ(0, number(send("free_event1.php")["reward_coupon"]));
  EXPECT_EQ(0, thanks());
}

TEST_F(PlayTest, OperatorIsGenerous) {
  EXPECT_TRUE(server.command("give xp 700"));
  EXPECT_TRUE(server.command("give object 80010 2"));
  EXPECT_TRUE(server.command("gift coupon 5"));
  EXPECT_TRUE(server.command("gift object 80010 3"));
  EXPECT_FALSE(server.command("give happiness 3"));
  EXPECT_TRUE(server.command("place 60000 15 15"));
  EXPECT_FALSE(server.command("place 80010 15 15"));
  Json::Value news = send("get_notify.php");
  EXPECT_EQ(6, number(news["level"]));
  EXPECT_EQ(2u, news["gift_list"].size());
  EXPECT_EQ(0u, send("get_notify.php")["gift_list"].size());
  enter();
  EXPECT_EQ(news["coupon"], home["coupon"]);
  EXPECT_EQ("5", home["inven_list"][0]["count"].asString());
  // When the game comes back from the background during a visit, the answer to visit_user.php has the
  // player's own balances and level.
  const std::string olive = home["buddy_list"][0]["buddy_id"].asString();
  EXPECT_TRUE(server.command("give coupon 3"));
  const Json::Value visit = send("visit_user.php", "{'buddy_id':" + olive + ",'from':2}");
  EXPECT_EQ(number(home["coupon"]) + 3, number(visit["coupon"]));
  EXPECT_EQ(home["level"], visit["level"]);
}

}  // namespace
