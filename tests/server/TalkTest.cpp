// Tests messages between players, their boards and their profiles.
#include <algorithm>
#include <set>

#include "PlayTest.h"

namespace {

class TalkTest : public PlayTest {
 protected:
  void SetUp() override {
    PlayTest::SetUp();
    other = newPlayer("Theo");
  }
  Json::Value theirs(const std::string& endpoint, const std::string& fields) {
    Json::Value request = json(fields);
    for (const char* name : {"user_id", "user_key"}) request[name] = other[name];
    return ask(endpoint, request);
  }
  std::string id(const Json::Value& who) { return who["user_id"].asString(); }
  std::string to(const Json::Value& who) { return "'buddy_id':" + id(who); }
  std::string board(const Json::Value& whose, const std::string& more = ",'index':0,'count':20") {
    return "{'owner_id':" + id(whose) + more + "}";
  }
  Json::Value other;
};

TEST_F(TalkTest, VisitorsWriteOnBoards) {
  Json::Value posts = send("newvisitor_list.php", board(player))["visitor_list"];
  ASSERT_EQ(2u, posts.size());  // greetings from two neighbours, whom the server plays
  EXPECT_EQ("Hugo", posts[0]["nickname"].asString());
  EXPECT_NE("", posts[0]["user_photo"].asString());

  EXPECT_EQ(Ok, number(theirs("newvisitor_write.php", board(player, ",'text':'50 %s off!'"))["result"]));
  // Theo must wait a minute before he may write another post.
  EXPECT_EQ(3, number(theirs("newvisitor_write.php", board(player, ",'text':'Again'"))["result"]));
  EXPECT_EQ(0, number(send("newget_readflag.php")["visit_isread"]));
  posts = send("newvisitor_list.php", board(player))["visitor_list"];
  EXPECT_EQ("50 %s off!", posts[0]["text"].asString());
  EXPECT_EQ(1, number(send("newget_readflag.php")["visit_isread"]));

  send("newvisitor_list.php", board(player, ",'index':0,'count':1"));
  const std::string after = ",'index':" + posts[0]["idx_visitor"].asString() + ",'count':1";
  EXPECT_EQ(posts[1]["idx_visitor"],
            send("newvisitor_list.php", board(player, after))["visitor_list"][0]["idx_visitor"]);

  // A player who may no longer write on a board can read all its posts, but erase only their own.
  EXPECT_EQ(Ok, result("newvisitor_reject.php", "{'target_id':" + id(other) + "}"));
  EXPECT_EQ(
      "Theo",
      send("newvisitor_reject_list.php", "{'index':0,'count':20}")["reject_array"][0]["nickname"].asString());
  now += 120;
  EXPECT_EQ(2, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
  EXPECT_EQ(1, number(theirs("newvisitor_list.php", board(player))["flag_reject"]));
  EXPECT_EQ(Refused, number(theirs("newvisitor_delete.php",
                                   "{'index':" + posts[1]["idx_visitor"].asString() + "}")["result"]));
  EXPECT_EQ(Ok, number(theirs("newvisitor_delete.php",
                              "{'index':" + posts[0]["idx_visitor"].asString() + "}")["result"]));
  EXPECT_EQ(Ok, result("newvisitor_reject_lift.php", "{'target_id':" + id(other) + "}"));
  EXPECT_EQ(Ok, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
}

TEST_F(TalkTest, ErasedGreetingsStayAwayAndOthersComeBy) {
  const auto posts = [&] { return send("newvisitor_list.php", board(player))["visitor_list"]; };
  for (const Json::Value& post : posts())
    EXPECT_EQ(Ok, result("newvisitor_delete.php", "{'index':" + post["idx_visitor"].asString() + "}"));
  EXPECT_EQ(0u, posts().size());

  now += 7 * 60 * 60;
  Json::Value third = posts();
  ASSERT_EQ(1u, third.size());
  std::set<std::string> writers;
  EXPECT_EQ(Ok, result("newvisitor_reject.php", "{'target_id':" + third[0]["user_id"].asString() + "}"));
  for (int i = 0; i < 12; ++i) {
    now += 7 * 60 * 60;
    writers.insert(posts()[0]["user_id"].asString());
  }
  EXPECT_EQ(6u, posts().size());  // the latest greeting of each neighbour
  EXPECT_LT(2u, writers.size());
  EXPECT_FALSE(writers.contains(third[0]["user_id"].asString()));
}

TEST_F(TalkTest, TextsOnBoardsGoWithTheirWriter) {
  const auto count = [this] {
    const char* topics = "{'msg_group':0,'order_type':0,'language_type':0,'index':0,'count':20}";
    return std::pair(send("newvisitor_list.php", board(player))["visitor_list"].size(),
                     send("newboard_list.php", topics)["board_list"].size());
  };
  const auto before = count();
  EXPECT_EQ(Ok, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
  const char* topic = "{'contents':'I live in...','language_type':2,'msg_group':0,'idx_message_id':0}";
  EXPECT_EQ(Ok, number(theirs("newboard_write.php", topic)["result"]));
  EXPECT_EQ(std::pair(before.first + 1, before.second + 1), count());
  EXPECT_EQ(Ok, resultOf("user_sign_out.php", other));
  EXPECT_EQ(before, count());
}

TEST_F(TalkTest, MessagesGoToAndFro) {
  const std::string all = "{'index':0,'count':20}";
  EXPECT_EQ(2, result("newmsg_write.php", "{" + to(other) + ",'text':'" + std::string(121, 'a') + "'}"));
  EXPECT_EQ(Refused, result("newmsg_write.php", "{" + to(other) + ",'text':'  '}"));
  EXPECT_EQ(1, result("newmsg_write.php", "{'buddy_id':5,'text':'Hi!'}"));  // 1: no such player

  Json::Value first = theirs("newmsg_userlist.php", all)["msg_list"][0];
  EXPECT_EQ("Mina", first["nickname"].asString());
  EXPECT_EQ(0, number(first["msg_isread"]));
  Json::Value talk = theirs("newmsg_list.php", "{" + to(player) + ",'count':500}")["msg_list"];
  ASSERT_EQ(1u, talk.size());
  EXPECT_EQ(1, number(talk[0]["from_to"]));  // written by the partner
  EXPECT_EQ(std::string(120, 'a'), talk[0]["msg_content"].asString());
  EXPECT_EQ(1, number(theirs("newmsg_userlist.php", all)["msg_list"][0]["msg_isread"]));

  EXPECT_EQ(Ok, number(theirs("newmsg_userdelete.php", "{" + to(player) + "}")["result"]));
  EXPECT_EQ(0u, theirs("newmsg_list.php", "{" + to(player) + ",'count':500}")["msg_list"].size());
  EXPECT_EQ(1u, send("newmsg_list.php", "{" + to(other) + ",'count':500}")["msg_list"].size());

  EXPECT_EQ(Ok, number(theirs("newmsg_block.php", "{'target_id':" + id(player) + "}")["result"]));
  EXPECT_EQ(3, result("newmsg_write.php", "{" + to(other) + ",'text':'Hi!'}"));

  // The neighbour Olive writes back after a moment.
  const Json::Value olive = send("newmsg_userlist.php", all)["msg_list"];
  for (const Json::Value& partner : olive) {
    if (partner["nickname"] != "Olive") continue;
    const std::string talkTo = "{'buddy_id':" + partner["buddy_id"].asString();
    EXPECT_EQ(2, result("newmsg_write.php", talkTo + ",'text':'How are you?'}"));
    now += 5;
    talk = send("newmsg_list.php", talkTo + ",'count':500}")["msg_list"];
  }
  EXPECT_EQ(3u, talk.size());
}

TEST_F(TalkTest, ABlockedNeighbourAsksForNoHelp) {
  db.change("UPDATE players SET level = 2 WHERE user_id = :user_id", player);
  const std::string olive = home["buddy_list"][0]["buddy_id"].asString();
  EXPECT_EQ(Ok, result("newmsg_block.php", "{'target_id':" + olive + "}"));
  for (int i = 0; i < 12; ++i) {
    now += 3 * 60 * 60;
    send("get_notify.php");
  }
  EXPECT_EQ(1u, send("newmsg_list.php", "{'buddy_id':" + olive + ",'count':500}")["msg_list"].size());
}

TEST_F(TalkTest, ABoardShowsOnlySoManyLines) {
  server.command("place 70470 15 15");
  enter();
  std::string lines = "Feed my hens,\\nplease";
  for (int i = 0; i < 35; ++i) lines += "\\n";
  EXPECT_EQ(Ok, result("write_msg_object.php", "{" + thing(70470) + ",'message':'" + lines + "!'}"));
  const std::string shown =
      db.row("SELECT message FROM things WHERE object_no = 70470 AND user_id = :user_id", player)["message"]
          .asString();
  EXPECT_EQ("Feed my hens,\nplease", shown.substr(0, 20));
  EXPECT_EQ(9, std::ranges::count(shown, '\n'));
}

TEST_F(TalkTest, ABoardKeepsItsTextInTheStorage) {
  server.command("place 70470 15 15");
  enter();
  EXPECT_EQ(Ok, result("write_msg_object.php", "{" + thing(70470) + ",'message':'Feed my hens'}"));
  EXPECT_EQ(Ok, result("put_inven.php", "{" + thing(70470) + "}"));
  EXPECT_EQ("Feed my hens", send("get_inven.php", spot(70470, 0, 15, 15))["object_text"].asString());
}

TEST_F(TalkTest, NobodyReadsOrWritesForOthers) {
  for (const char* endpoint :
       {"newmsg_userlist.php", "newmsg_list.php", "newmsg_write.php", "newmsg_userdelete.php",
        "newmsg_block.php", "newvisitor_write.php", "newvisitor_delete.php", "newvisitor_reject.php",
        "newbuddy_delete.php", "newprofile_mini.php"}) {
    Json::Value request = json("{'index':1,'count':5,'text':'a','owner_id':1,'target_id':1,'buddy_id':1}");
    request["user_id"] = player["user_id"];
    request["user_key"] = other["user_key"];
    EXPECT_EQ(LoginNoLongerValid, resultOf(endpoint, request)) << endpoint;
  }
}

TEST_F(TalkTest, ProfilesTellWhoSomebodyIs) {
  const std::string card = "{" + to(other) + ",'language_type':2}";
  EXPECT_EQ(0, number(send("newprofile_mini.php", card)["buddy_relation"]));
  EXPECT_EQ(Ok, result("newbuddy_add.php", "{" + to(other) + "}"));
  send("visit_user.php", "{" + to(other) + ",'from':1}");
  EXPECT_EQ(Ok, number(theirs("newprofile_modify.php",
                              "{'user_area':'Seoul','sex':1,'birth':1990,'nation_type':1,"
                              "'comment':'one\\ntwo'}")["result"]));
  const Json::Value theo = send("newprofile_mini.php", card);
  EXPECT_EQ("one two", theo["user_state"].asString());
  EXPECT_EQ(1990, number(theo["user_age"]));
  EXPECT_EQ(1, number(theo["buddy_relation"]));
  EXPECT_EQ(1, number(theo["friend"]) - 1);         // Olive is a friend, too
  EXPECT_EQ(1, number(theo["today_visitor"]) - 2);  // two neighbours have visited, too
  EXPECT_EQ(Ok, result("newbuddy_delete.php", "{" + to(other) + "}"));
  EXPECT_EQ(0, number(send("newprofile_mini.php", card)["buddy_relation"]));

  const auto followers = [this] {
    return theirs("newbuddy_friend.php", "{'index':0,'count':20,'relation':2,'sort':1}")["buddy_list"].size();
  };
  const size_t before = followers();
  EXPECT_EQ(before, number(send("newprofile_mini.php", card)["follower"]));
  EXPECT_EQ(Ok, number(theirs("newmsg_block.php", "{'target_id':" + id(player) + "}")["result"]));
  EXPECT_EQ(before - 1, followers());
}

}  // namespace
