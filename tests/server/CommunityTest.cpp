// Sends the requests of the community's pages: friends, rankings, boards and rewards.
#include <algorithm>

#include "PlayTest.h"

namespace {

TEST_F(PlayTest, CommunityBringsPlayersTogether) {
  const Json::Value everybody = send("newbuddy_rc.php", "{'type':0}")["buddy"];
  ASSERT_FALSE(everybody.empty());
  const std::string friends = "{'index':0,'count':20,'relation':3,'sort':1}";
  const size_t before = send("newbuddy_friend.php", friends)["buddy_list"].size();
  const std::string id = everybody[0]["buddy_id"].asString(), name = everybody[0]["nickname"].asString();
  EXPECT_EQ(Ok, result("newbuddy_add.php", "{'buddy_id':" + id + "}"));
  EXPECT_EQ(before + 1, send("newbuddy_friend.php", friends)["buddy_list"].size());
  const auto oneAfter = [this](const std::string& idx) {
    return send("newbuddy_friend.php",
                "{'index':" + idx + ",'count':1,'relation':3,'sort':3}")["buddy_list"][0];
  };
  const Json::Value first = oneAfter("0"), second = oneAfter(first["idx"].asString());
  EXPECT_NE(first["buddy_id"], second["buddy_id"]);
  EXPECT_TRUE(oneAfter(second["idx"].asString()).isNull());
  const Json::Value found =
      send("newbuddy_search_nick.php", "{'nickname':'" + name + "','index':0,'count':20}")["search_list"];
  EXPECT_EQ(1, number(found[0]["buddy_flag"]));

  EXPECT_EQ(Ok, result("newmsg_write_buddy.php", "{'text':'Soup is ready!'}"));
  EXPECT_EQ(1, number(send("newbuddy_friend.php", friends)["msg_count"]));
  for (const char* text : {"Come in!", "It is warm."})
    EXPECT_EQ(Ok, result("newmsg_write_buddy.php", "{'text':'" + std::string(text) + "'}"));
  EXPECT_EQ(2, result("newmsg_write_buddy.php", "{'text':'Too much'}"));
}

TEST_F(PlayTest, SuggestsFriendsByTheirProfilesButNobodyBlocked) {
  const char* profile = "{'user_area':'','sex':2,'birth':1985,'comment':'','nation_type':64}";
  ASSERT_EQ(Ok, result("newprofile_modify.php", profile));
  std::string wanda;
  const auto isSuggested = [&](const char* type) {
    const Json::Value suggested = send("newbuddy_rc.php", "{'type':" + std::string(type) + "}")["buddy"];
    for (const Json::Value& who : suggested) {
      if (who["nickname"] == "Wanda") return !(wanda = who["buddy_id"].asString()).empty();
    }
    return false;
  };
  for (const char* type : {"3", "4", "5"}) EXPECT_TRUE(isSuggested(type)) << type;  // country, gender, age
  EXPECT_EQ(Ok, result("newmsg_block.php", "{'target_id':" + wanda + "}"));
  EXPECT_FALSE(isSuggested("3"));
}

TEST_F(PlayTest, ARemovedFriendHidesNobodyOnTheNextPage) {
  const auto page = [this](const std::string& idx) {
    return send("newbuddy_friend.php", "{'index':" + idx + ",'count':2,'relation':3,'sort':1}")["buddy_list"];
  };
  for (const char* name : {"Ari", "Bobby", "Cleo"})
    EXPECT_EQ(Ok, result("newbuddy_add.php", "{'buddy_id':" + newPlayer(name)["user_id"].asString() + "}"));
  const Json::Value first = page("0");
  EXPECT_EQ(Ok, result("newbuddy_delete.php", "{'buddy_id':" + first[0]["buddy_id"].asString() + "}"));
  EXPECT_EQ(2u, page(first[1]["idx"].asString()).size());
}

TEST_F(PlayTest, WhoeverTypesANameFindsIt) {
  for (const char* name : {"Соня", "José", "Ann Marie", "Bill", "أحمد"}) newPlayer(name);
  const auto found = [this](const std::string& name) {
    const Json::Value answer =
        send("newbuddy_search_nick.php", "{'nickname':'" + name + "','index':0,'count':20}");
    std::vector<std::string> names;
    for (const Json::Value& who : answer["search_list"]) names.push_back(who["nickname"].asString());
    return names;
  };
  const auto expect = [&](const char* kind) {
    const std::pair<const char*, const char*> cases[] = {
        {"СОНЯ", "Соня"}, {"jose", "José"}, {"ann marie", "Ann Marie"}, {"Bill", "Bill"}, {"احمد", "أحمد"}};
    for (const auto& [typed, name] : cases) EXPECT_EQ(std::vector<std::string>{name}, found(typed)) << kind;
  };
  expect("who has been here lately");
  EXPECT_EQ(std::vector<std::string>{"Соня"}, found("ОНЯ"));
  EXPECT_EQ(std::vector<std::string>{"José"}, found("Os "));
  newPlayer("Jo");
  EXPECT_EQ((std::vector<std::string>{"Jo", "José"}), found("jo")) << "whose whole name it is comes first";
  EXPECT_TRUE(found(".").empty());
  EXPECT_TRUE(found("bli").empty()) << "though an \"l\" looks like an \"I\"";
  db.change(
      "INSERT INTO accounts (account_id, server_num) WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 "
      "FROM n LIMIT 2100) SELECT 'n' || i, 1 FROM n");
  db.change(
      "INSERT INTO players (account_id, server_num, created, last_login) "
      "SELECT account_id, 1, 0, 1 << 40 FROM accounts WHERE account_id LIKE 'n%'");
  expect("who has not");
  db.change("UPDATE accounts SET server_num = 2");
  EXPECT_TRUE(found("Bill").empty());
}

TEST_F(PlayTest, AGiftPaidWithMoneyAlwaysReachesSomebody) {
  Json::Value mina = player;
  const std::string payer = mina["user_id"].asString();
  const auto buyFor = [&](const Json::Value& buddy) {
    const std::string payload = "4-1.0.0-2-" + payer + "-201-" + buddy.asString();
    Json::Value gift = json("{'item_id':201,'market_id':4,'phone':'','pid':'p','data':''}");
    gift["buddy_id"] = buddy;
    gift["order_id"] = writeTrade(readStoreKey(options.dataDirectory), std::to_string(key), "3600", payload);
    gift["sig"] = payload;
    return writeJson(gift);
  };
  const auto giveTo = [&](const Json::Value& buddy) {
    player = mina;
    EXPECT_EQ(Ok, result("buy_gift.php", buyFor(buddy)));
  };
  const auto move = [this](Json::Value& who, const char* name) {
    Json::Value there = profile(name);
    there["account_id"] = who["account_id"];
    there["server_num"] = 2;
    who["user_id"] = ask("user_new_signup.php", there)["user_id"];
    EXPECT_EQ(Ok, resultOf("signup.php", who));
    who["from"] = 1;
    who["user_key"] = ask("login.php", who)["user_key"];
  };
  const auto giftsOf = [this](const Json::Value& who) {
    player = who;
    const Json::Value news = send("get_notify.php");
    std::string gifts;
    for (const Json::Value& gift : news["gift_list"])
      gifts +=
          gift["count"].asString() + " " + gift["nickname"].asString() + " " + gift["title"].asString() + ";";
    return gifts;
  };
  const std::string back = "32 Mina Your gift came back!;";

  Json::Value jo = newPlayer("Jo");
  const Json::Value old = jo;
  giveTo(old["user_id"]);
  move(jo, "Jo");
  giveTo(old["user_id"]);
  EXPECT_EQ("", giftsOf(old)) << "still open on another device";
  EXPECT_EQ("32 Mina ;32 Mina ;", giftsOf(jo));

  giveTo(jo["user_id"]);
  EXPECT_EQ("", giftsOf(mina));
  EXPECT_EQ(Ok, resultOf("user_sign_out.php", jo));
  EXPECT_EQ(back, giftsOf(mina)) << "not seen";
  giveTo(jo["user_id"]);
  EXPECT_EQ(back, giftsOf(mina)) << "gone";

  const Json::Value bo = newPlayer("Bo");
  db.change("UPDATE accounts SET state = 1 WHERE account_id = :account_id", bo);
  giveTo(bo["user_id"]);
  EXPECT_EQ(back, giftsOf(mina)) << "barred";
  giveTo(home["buddy_list"][0]["buddy_id"]);
  EXPECT_EQ("32 Olive Thank you!;", giftsOf(mina)) << "one of the game's own";

  giveTo(bo["user_id"]);
  move(mina, "Mina");
  EXPECT_EQ(back, giftsOf(mina)) << "she has moved meanwhile";
  const Json::Value sora = newPlayer("Sora");
  giveTo(sora["user_id"]);
  EXPECT_EQ("32 Mina ;", giftsOf(sora));

  // Sora takes over Mina's phone, which has not yet told the server that Mina paid for a gift to Sora.
  const std::string late = buyFor(sora["user_id"]);
  EXPECT_EQ(5, result("buy_gift.php", late)) << "Mina still plays";
  EXPECT_EQ(Ok, resultOf("user_sign_out.php", mina));
  for (const char* coupons : {"32", "0"}) EXPECT_EQ(coupons, send("buy_gift.php", late)["coupon"].asString());
  player = newPlayer("Jiho");
  EXPECT_EQ(5, result("buy_gift.php", late)) << "Sora has it";
}

TEST_F(PlayTest, WhoWasAddedHearsOfItOnce) {
  const Json::Value mina = player;
  player = newPlayer("Jo");
  enter();
  EXPECT_EQ(Ok, result("newbuddy_add.php", "{'buddy_id':" + mina["user_id"].asString() + "}"));
  const Json::Value jo = player;
  player = mina;
  enter();
  EXPECT_EQ(1, number(home["new_buddy_flag"]));
  for (int i = 0; i < 2; ++i)  // asks twice, as if the first answer had got lost
    EXPECT_EQ("Jo", send("newadd_buddy_list.php")["buddy"][0]["nickname"].asString());
  now += 60;
  EXPECT_TRUE(send("newadd_buddy_list.php")["buddy"].empty());
  enter();
  EXPECT_EQ(0, number(home["new_buddy_flag"]));
  EXPECT_EQ(2u, home["buddy_list"].size());
  Json::Value care = json("{" + thing(20000) + "}");
  care["buddy_id"] = mina["user_id"];
  for (const char* name : {"user_id", "user_key"}) care[name] = jo[name];
  EXPECT_EQ(Ok, resultOf("request_care.php", care));
  EXPECT_EQ(1u, send("get_request_info.php")["care_list"].size());
  // Jo has offered to help Mina. Now Mina offers to help Jo, too. Closing Jo's account ends both offers.
  Json::Value both = mina;
  both["jo"] = jo["user_id"];
  db.change(
      "INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time) "
      "VALUES (1, :jo, :user_id, 0, 0, 0, 1 << 40)",
      both);
  EXPECT_EQ(Ok, resultOf("user_sign_out.php", jo));
  EXPECT_FALSE(db.has("SELECT 1 FROM helps WHERE helper_id = :user_id", mina));
  enter();
  EXPECT_EQ(1u, home["buddy_list"].size());
  EXPECT_TRUE(send("get_request_info.php")["care_list"].empty());
}

TEST_F(PlayTest, RankingsCountTheWeekAndAllTime) {
  enum { Ever, Week, Friends };
  const auto ranking = [this](int of) {
    return send("newrank_data.php", "{'flag':" + std::to_string(of) + ",'idx_code':0,'index':0,'count':20}");
  };
  const Json::Value mina = player;
  player = newPlayer("Jo");
  enter();
  EXPECT_EQ(Ok, result("newbuddy_add.php", "{'buddy_id':" + mina["user_id"].asString() + "}"));
  const Json::Value jo = player;
  const int64_t day = 86400, monday = 4 * day;
  now += 7 * day - (now - monday) % (7 * day);
  for (int week = 1; week <= 3; ++week) {
    server.command("give xp 1000000");  // for both players
    db.change("UPDATE deeds SET count = count + 500000 WHERE deed = 'XP' AND user_id = :user_id", jo);
    now += 7 * day - 1;
    for (const auto& [who, place] : {std::pair{jo, 1}, {mina, 2}}) {
      player = who;
      enter();
      EXPECT_EQ(place, number(ranking(Week)["my_rank"]));
      EXPECT_EQ(place == 1 ? 1500000 : 1000000, number(ranking(Week)["my_point"]));
      EXPECT_EQ(place, number(ranking(Friends)["my_rank"]));
      EXPECT_EQ(week * (place == 1 ? 1500000 : 1000000), number(ranking(Ever)["my_point"]));
    }
    now += 1;
    EXPECT_EQ(0, number(ranking(Week)["my_rank"]));
    EXPECT_EQ(0, number(ranking(Week)["my_point"]));
  }
  EXPECT_EQ(2, number(ranking(Ever)["my_rank"]));
  db.change("UPDATE accounts SET state = 1 WHERE account_id = :account_id", jo);
  EXPECT_EQ(1, number(ranking(Ever)["my_rank"]));  // Jo is barred now, and has no place in rankings
}

TEST_F(PlayTest, BoardsHoldPostsAndReplies) {
  const std::string board = "{'msg_group':0,'order_type':0,'language_type':0,'index':0,'count':20}";
  const auto write = [this](const std::string& text, const std::string& post, int group = 0) {
    now += 60;
    return result("newboard_write.php", "{'contents':'" + text + "','language_type':2,'idx_message_id':" +
                                            post + ",'msg_group':" + std::to_string(group) + "}");
  };
  EXPECT_EQ(1, write("Who swaps carrots?", "0"));
  EXPECT_EQ(Ok, resultOf("newboard_write.php", last));  // repeated, as after a lost answer
  const std::string mine = "{'msg_group':0,'order_type':1,'language_type':0,'index':0,'count':20}";
  EXPECT_EQ(1u, send("newboard_list.php", mine)["board_list"].size());
  EXPECT_EQ(0, write("News from me", "0", 4));
  const std::string post = send("newboard_list.php", board)["board_list"][0]["idx_message_id"].asString();
  EXPECT_EQ(1, write("I do!", post));
  // Mina's reply and a neighbour's.
  EXPECT_EQ(2, number(send("newboard_list.php", board)["board_list"][0]["reply_count"]));
  const std::string replies = "{'idx_message_id':" + post + ",'index':0,'count':20}";
  EXPECT_EQ(2u, send("newboard_detail.php", replies)["board_list"].size());
  const Json::Value mina = player;
  player = newPlayer("Jo");
  enter();
  EXPECT_EQ(Refused, result("newboard_delete.php", "{'idx_message_id':" + post + "}"));
  player = mina;
  EXPECT_EQ(Ok, result("newboard_delete.php", "{'idx_message_id':" + post + "}"));
  EXPECT_EQ(0u, send("newboard_detail.php", replies)["board_list"].size());
  server.set("board_notice", "We close at noon.");
  const Json::Value noticed = send("newboard_list.php", board);
  EXPECT_EQ(1, number(noticed["notice_flag"]));
  EXPECT_EQ("We close at noon.", noticed["board_list"][0]["contents"].asString());
}

TEST_F(PlayTest, SharingIsRewardedOnceADay) {
  EXPECT_EQ(1, send("share_count.php", "{'kind':1}")["remaining_count"].asInt());
  EXPECT_EQ(Refused, result("newkakao_reward_update.php", "{'kind':1,'index':4}"));
  EXPECT_EQ(Ok, result("share_process.php", "{'post_id':'77'}"));
  EXPECT_EQ(2, result("share_process.php", "{'post_id':'78'}"));
  EXPECT_EQ(Ok, result("newkakao_reward_update.php", "{'kind':1,'index':4}"));
  const Json::Value gold = send("get_notify.php")["gold"];
  EXPECT_EQ(Ok, result("newkakao_reward_update.php", "{'kind':1,'index':4}"));  // repeated: no second reward
  EXPECT_EQ(gold, send("get_notify.php")["gold"]);
}

// A player can invite 20 friends a day, but nobody twice, even on different days. Every invitation counts as
// a share.
TEST_F(PlayTest, PlatformFriendsAreFoundAndInvitedOnce) {
  const Json::Value mina = player;
  player = newPlayer("Anna");
  enter();
  Json::Value link = player;
  link["confirm_type"] = 2;
  link["confirm_id"] = "anna-4";
  link["market_id"] = 1;
  EXPECT_EQ(Ok, resultOf("user_cover_confirm.php", link));
  const std::string anna = player["user_id"].asString();
  player = mina;
  const std::string friends = "{'user_id_list':['anna-4','nobody']}";
  EXPECT_EQ(0u, send("newkakao_relation.php", friends)["kakao_list"].size()) << "Mina isn't on the platform";
  for (const char* name : {"account_id", "user_key"}) link[name] = player[name];
  link["confirm_id"] = "mina-1";
  EXPECT_EQ(Ok, resultOf("user_cover_confirm.php", link));
  const Json::Value known = send("newkakao_relation.php", friends)["kakao_list"];
  ASSERT_EQ(1u, known.size());
  EXPECT_EQ(anna, known[0]["buddy_id"].asString());
  EXPECT_EQ(0u, send("facebook_relation.php", friends)["kakao_list"].size());

  const auto buddy = [](int no) { return "{'buddy_id':'talk-" + std::to_string(no) + "'}"; };
  for (int no = 1; no <= 20; ++no) EXPECT_EQ(Ok, result("newkakao_invite.php", buddy(no)));
  EXPECT_EQ(3, result("newkakao_invite_check.php", buddy(1)));
  EXPECT_EQ(2, result("newkakao_invite_check.php", buddy(21)));
  EXPECT_EQ(Refused, result("newkakao_invite.php", buddy(21)));
  now += 86400;
  EXPECT_EQ(Ok, result("newkakao_invite_check.php", buddy(21)));
  EXPECT_EQ(Refused, result("newkakao_invite.php", buddy(1)));
  EXPECT_EQ(20u, send("newkakao_relation.php", friends)["noinvite_list"].size());
  EXPECT_EQ(Ok, result("newkakao_reward_update.php", "{'kind':1,'index':7}"));
}

}  // namespace
