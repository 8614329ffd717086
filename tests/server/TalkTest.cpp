// What players write to each other, and who may read, erase and answer it.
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
  // The same request by the other player.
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
  ASSERT_EQ(2u, posts.size());  // two neighbours were quicker
  EXPECT_EQ("Hugo", posts[0]["nickname"].asString());
  EXPECT_NE("", posts[0]["user_photo"].asString());

  EXPECT_EQ(1, number(theirs("newvisitor_write.php", board(player, ",'text':'50 %s off!'"))["result"]));
  EXPECT_EQ(3,
            number(theirs("newvisitor_write.php", board(player, ",'text':'Again'"))["result"]));  // at once
  EXPECT_EQ(0, number(send("newget_readflag.php")["visit_isread"]));
  posts = send("newvisitor_list.php", board(player))["visitor_list"];
  EXPECT_EQ("50 %s off!", posts[0]["text"].asString());
  EXPECT_EQ(1, number(send("newget_readflag.php")["visit_isread"]));

  // Page by page.
  send("newvisitor_list.php", board(player, ",'index':0,'count':1"));
  const std::string after = ",'index':" + posts[0]["idx_visitor"].asString() + ",'count':1";
  EXPECT_EQ(posts[1]["idx_visitor"],
            send("newvisitor_list.php", board(player, after))["visitor_list"][0]["idx_visitor"]);

  // A writer who is barred reads on, and may take back what he wrote; what others wrote is not his.
  EXPECT_EQ(1, result("newvisitor_reject.php", "{'target_id':" + id(other) + "}"));
  EXPECT_EQ(
      "Theo",
      send("newvisitor_reject_list.php", "{'index':0,'count':20}")["reject_array"][0]["nickname"].asString());
  now += 120;
  EXPECT_EQ(2, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
  EXPECT_EQ(1, number(theirs("newvisitor_list.php", board(player))["flag_reject"]));
  EXPECT_EQ(0, number(theirs("newvisitor_delete.php",
                             "{'index':" + posts[1]["idx_visitor"].asString() + "}")["result"]));
  EXPECT_EQ(1, number(theirs("newvisitor_delete.php",
                             "{'index':" + posts[0]["idx_visitor"].asString() + "}")["result"]));
  EXPECT_EQ(1, result("newvisitor_reject_lift.php", "{'target_id':" + id(other) + "}"));
  EXPECT_EQ(1, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
}

TEST_F(TalkTest, ErasedGreetingsStayAwayAndOthersComeBy) {
  const auto posts = [&] { return send("newvisitor_list.php", board(player))["visitor_list"]; };
  for (const Json::Value& post : posts())
    EXPECT_EQ(1, result("newvisitor_delete.php", "{'index':" + post["idx_visitor"].asString() + "}"));
  EXPECT_EQ(0u, posts().size());

  // Whoever is barred is passed over.
  now += 7 * 60 * 60;
  Json::Value third = posts();
  ASSERT_EQ(1u, third.size());
  std::set<std::string> writers;
  EXPECT_EQ(1, result("newvisitor_reject.php", "{'target_id':" + third[0]["user_id"].asString() + "}"));
  for (int i = 0; i < 12; ++i) {
    now += 7 * 60 * 60;
    writers.insert(posts()[0]["user_id"].asString());
  }
  EXPECT_EQ(13u, posts().size());
  EXPECT_LT(2u, writers.size());
  EXPECT_FALSE(writers.contains(third[0]["user_id"].asString()));
}

TEST_F(TalkTest, MessagesGoToAndFro) {
  const std::string all = "{'index':0,'count':20}";
  EXPECT_EQ(2, result("newmsg_write.php", "{" + to(other) + ",'text':'" + std::string(121, 'a') + "'}"));
  EXPECT_EQ(0, result("newmsg_write.php", "{" + to(other) + ",'text':'  '}"));
  EXPECT_EQ(1, result("newmsg_write.php", "{'buddy_id':5,'text':'Hi!'}"));  // nobody

  Json::Value first = theirs("newmsg_userlist.php", all)["msg_list"][0];
  EXPECT_EQ("Mina", first["nickname"].asString());
  EXPECT_EQ(0, number(first["msg_isread"]));
  Json::Value talk = theirs("newmsg_list.php", "{" + to(player) + ",'count':500}")["msg_list"];
  ASSERT_EQ(1u, talk.size());
  EXPECT_EQ(1, number(talk[0]["from_to"]));                             // from the partner
  EXPECT_EQ(std::string(120, 'a'), talk[0]["msg_content"].asString());  // as long as one may be
  EXPECT_EQ(1, number(theirs("newmsg_userlist.php", all)["msg_list"][0]["msg_isread"]));

  // Thrown away on one side, it stays on the other.
  EXPECT_EQ(1, number(theirs("newmsg_userdelete.php", "{" + to(player) + "}")["result"]));
  EXPECT_EQ(0u, theirs("newmsg_list.php", "{" + to(player) + ",'count':500}")["msg_list"].size());
  EXPECT_EQ(1u, send("newmsg_list.php", "{" + to(other) + ",'count':500}")["msg_list"].size());

  EXPECT_EQ(1, number(theirs("newmsg_block.php", "{'target_id':" + id(player) + "}")["result"]));
  EXPECT_EQ(3, result("newmsg_write.php", "{" + to(other) + ",'text':'Hi!'}"));

  // The neighbour Olive, a friend from the first day, writes back after a moment.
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

TEST_F(TalkTest, NobodyDrownsInMessages) {
  const std::string hello = "{" + to(other) + ",'text':'Hello'}";
  int sent = 0;
  for (int minute = 0; minute < 3; ++minute, now += 61) {
    for (int i = 0; i < 210; ++i) sent += result("newmsg_write.php", hello) == 2;
  }
  EXPECT_EQ(600, sent);
  EXPECT_EQ(2, number(theirs("newmsg_write.php", "{" + to(player) + ",'text':'Stop!'}")["result"]));
  const Json::Value kept = db.row("SELECT count(*) AS n FROM messages WHERE msg_content = 'Hello'", player);
  EXPECT_EQ(500, kept["n"].asInt());  // all that a page can show

  // A crowd drives out its own messages, not those of whom the player writes to, nor the first word of
  // somebody who lives elsewhere.
  const auto writesToTheo = [&](Json::Value who) {
    who["buddy_id"] = other["user_id"];
    who["text"] = "Do you know me?";
    EXPECT_EQ(2, resultOf("newmsg_write.php", who));
  };
  writesToTheo(newPlayer("Ben"));
  db.change("INSERT INTO accounts (account_id, login_from) VALUES ('crowd', 'one house')");
  db.change(
      "INSERT INTO players (account_id, server_num, created) WITH RECURSIVE crowd(i) AS "
      "(SELECT 1 UNION ALL SELECT i + 1 FROM crowd LIMIT 1500) SELECT 'crowd', i, 0 FROM crowd");
  db.change(
      "INSERT INTO friends (user_id, buddy_id, is_chosen) SELECT :user_id, user_id, 0 FROM players "
      "WHERE account_id = 'crowd' LIMIT 60",
      other);  // whom nobody has asked
  db.change(
      "INSERT INTO messages (from_id, to_id, msg_content, time) SELECT user_id, :user_id, 'Buy!', 0 "
      "FROM players WHERE account_id = 'crowd'",
      other);
  EXPECT_EQ(1, result("newbuddy_add.php", "{" + to(other) + "}"));
  EXPECT_EQ(1, result("newmsg_write_buddy.php", "{'text':'Hello, friends'}"));  // counts like any other
  writesToTheo(newPlayer("Zoe"));
  const Json::Value mail = db.row(
      "SELECT sum(msg_content = 'Buy!') AS crowd, sum(msg_content LIKE 'Hello%') AS player, "
      "sum(msg_content LIKE 'Do you%') AS strangers FROM messages WHERE to_id = :user_id",
      other);
  EXPECT_EQ(98, mail["crowd"].asInt());  // a few pages, and the others are on them
  EXPECT_EQ(2, mail["strangers"].asInt());
  EXPECT_NEAR(500, mail["player"].asInt(), 1);  // for a word to all friends not every mail makes room

  // Nor does it stand above them.
  const auto isOnFirstPage = [&](const std::string& name) {
    const Json::Value page = theirs("newmsg_userlist.php", "{'count':20,'index':0}")["msg_list"];
    return std::ranges::any_of(page, [&](const Json::Value& row) { return row["nickname"] == name; });
  };
  for (const char* name : {"Ben", "Zoe", "Mina"}) EXPECT_TRUE(isOnFirstPage(name)) << name;

  // Who reads on finds everybody once.
  std::vector<std::string> names;
  std::string lastRow = "0";
  for (Json::Value page(1); !page.empty();) {
    page = theirs("newmsg_userlist.php", "{'count':20,'index':" + lastRow + "}")["msg_list"];
    for (const Json::Value& row : page) names.push_back(row["buddy_id"].asString());
    if (!page.empty()) lastRow = page[page.size() - 1]["idx_message_id"].asString();
  }
  EXPECT_LE(101u, names.size());
  EXPECT_EQ(names.size(), std::set(names.begin(), names.end()).size());

  // Nor those of a friend whom the other has chosen, though a message to all friends has gone to the crowd
  // too.
  EXPECT_EQ(1, number(theirs("newbuddy_add.php", "{" + to(player) + "}")["result"]));
  EXPECT_EQ(1, number(theirs("newmsg_write_buddy.php", "{'text':'Hello, all'}")["result"]));
  db.change(
      "INSERT INTO messages (from_id, to_id, msg_content, time) WITH RECURSIVE n(i) AS "
      "(SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 200) SELECT buddy_id, :user_id, 'Buy!', 0 FROM n, "
      "friends "
      "WHERE user_id = :user_id AND NOT is_chosen",
      other);
  EXPECT_TRUE(isOnFirstPage("Mina"));
  EXPECT_EQ(2, result("newmsg_write.php", hello));
  const Json::Value full = db.row(
      "SELECT count(*) AS n, sum(from_id <> :from) AS others FROM messages WHERE to_id = :user_id", [&] {
        Json::Value values = other;
        values["from"] = player["user_id"];
        return values;
      }());
  EXPECT_EQ(9000, full["n"].asInt());
  EXPECT_EQ(8500, full["others"].asInt());
}

TEST_F(TalkTest, WhoWritesOnAndOnEmptiesNobodysBoard) {
  EXPECT_EQ(1, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
  Json::Value who = player;
  who["writer"] = newPlayer("Mo")["user_id"];
  const auto moWritesOn = [&] {
    db.change(
        "INSERT INTO posts (owner_id, writer_id, text, time) WITH RECURSIVE n(i) AS "
        "(SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 3000) SELECT :user_id, :writer, 'Buy!', 0 FROM n",
        who);
  };
  moWritesOn();
  now += 61;
  EXPECT_EQ(1, number(theirs("newvisitor_write.php", board(player, ",'text':'Hello'"))["result"]));
  const Json::Value kept = db.row(
      "SELECT count(*) AS posts, sum(text = 'Hello') AS hello FROM posts WHERE owner_id = :user_id", player);
  EXPECT_EQ(1800, kept["posts"].asInt());
  EXPECT_EQ(2, kept["hello"].asInt());
  // Nor is there no room for others when he is a friend.
  db.change("INSERT INTO friends (user_id, buddy_id) VALUES (:user_id, :writer)", who);
  moWritesOn();
  Json::Value jo = newPlayer("Jo");
  jo["owner_id"] = player["user_id"];
  jo["text"] = "I am new here";
  EXPECT_EQ(1, resultOf("newvisitor_write.php", jo));
  EXPECT_EQ(jo["text"], send("newvisitor_list.php", board(player))["visitor_list"][0]["text"]);
}

// A class looks like somebody who has made up as many players: there is room for a word of each, but others
// stay in sight. And none of them wipes out the others.
TEST_F(TalkTest, ACrowdFindsRoomOnBoardsAndLeavesSome) {
  send("newboard_list.php", "{'msg_group':0,'order_type':0,'language_type':2,'index':0,'count':20}");
  const Json::Value topic = db.row("SELECT no FROM topics WHERE board = 0 AND answers = 0")["no"];
  const auto write = [&](Json::Value who, const std::string& text) {
    who["owner_id"] = player["user_id"];
    who["text"] = who["contents"] = text;
    who["idx_message_id"] = topic;
    who["msg_group"] = 0;
    who["language_type"] = 2;
    for (const char* endpoint : {"newvisitor_write.php", "newboard_write.php"})
      EXPECT_EQ(1, resultOf(endpoint, who)) << endpoint << " " << text;
  };
  const auto expect = [&](int posts, int replies, const std::string& text) {
    for (const auto& [list, count] :
         {std::pair{"posts WHERE owner_id = :user_id", posts}, {"topics WHERE answers > 0", replies}}) {
      const std::string sql = "SELECT count(*) AS n FROM " + std::string(list) + " AND text = '" + text + "'";
      EXPECT_EQ(count, db.row(sql.c_str(), player)["n"].asInt()) << list;
    }
  };
  EXPECT_EQ(1, result("newbuddy_add.php", "{" + to(other) + "}"));
  write(other, "Soup at my place!");
  db.change("UPDATE accounts SET made_from = 'elsewhere' WHERE account_id = :account_id", other);
  std::vector<Json::Value> pupils;
  for (int i = 0; i < 40; ++i) pupils.push_back(newPlayer("P" + std::to_string(i)));
  const Json::Value mo = newPlayer("Mo");
  db.change("UPDATE players SET level = 9");  // within a minute: that is soon made up, too
  for (const char* text : {"Hello", "Me, too", "And again"}) {
    now += 61;
    for (const Json::Value& pupil : pupils) {
      write(pupil, text);
      db.change("UPDATE accounts SET login_from = 'elsewhere'");  // who looks in there is still one of them
    }
    expect(40, 40, text);
  }
  expect(40, 10, "Me, too");
  expect(20, 0, "Hello");
  expect(1, 1, "Soup at my place!");
  const Json::Value page = send("newvisitor_list.php", board(player))["visitor_list"];
  EXPECT_TRUE(std::ranges::any_of(page, [](const Json::Value& row) { return row["nickname"] == "Theo"; }));
  for (int i = 0; i < 45; ++i) {
    now += 61;
    write(mo, "Buy! " + std::to_string(i));
  }
  expect(40, 40, "And again");
  now += 8 * 24 * 60 * 60;
  for (const Json::Value& pupil : pupils) write(pupil, "Still here");
  expect(40, 40, "And again");
}

// However much a crowd writes on a board for everybody, others stay on its first page. And who pages on finds
// each topic once, also when one has gone meanwhile and the game asks for one more.
TEST_F(TalkTest, TheFirstPageHasRoomForOthersAndTheNextOnesHaveTheRest) {
  const auto write = [&](Json::Value who, const std::string& text) {
    who["contents"] = text;
    who["idx_message_id"] = who["msg_group"] = 0;
    who["language_type"] = 2;
    now += 11;
    EXPECT_EQ(1, resultOf("newboard_write.php", who));
  };
  db.change("UPDATE accounts SET made_from = 'his house' WHERE account_id = :account_id", other);
  for (int i = 0; i < 10; ++i) write(other, "Soup " + std::to_string(i));
  std::vector<Json::Value> crowd;
  for (const char* name : {"Pa", "Pb", "Pc"}) crowd.push_back(newPlayer(name));
  for (int i = 0; i < 60; ++i) write(crowd[i % 3], "Gold " + std::to_string(i));
  std::vector<std::string> seen;
  std::string last = "0";
  const auto turnPage = [&](int count) {
    const Json::Value page =
        send("newboard_list.php", "{'msg_group':0,'order_type':0,'language_type':2,'index':" + last +
                                      ",'count':" + std::to_string(count) + "}");
    for (const Json::Value& row : page["board_list"]) {
      seen.push_back(row["contents"].asString());
      last = row["idx_message_id"].asString();
    }
    return !page["board_list"].empty();
  };
  turnPage(20);
  EXPECT_LE(8, std::ranges::count_if(seen, [](const std::string& text) { return text.starts_with("Soup"); }));
  db.change("DELETE FROM topics WHERE text = 'Soup 9'");
  write(other, "Bread");
  turnPage(1);
  while (turnPage(20)) {
  }
  EXPECT_EQ(seen.size(), std::set(seen.begin(), seen.end()).size());
  const Json::Value kept = db.row("SELECT count(*) AS n FROM topics WHERE board = 0 AND answers = 0");
  EXPECT_EQ(kept["n"].asUInt() + 1, seen.size());

  // Who has long left has no turn there any more.
  now += 30 * 24 * 60 * 60;
  for (int i = 0; i < 20; ++i) write(crowd[i % 3], "Today " + std::to_string(i));
  seen.clear();
  last = "0";
  turnPage(20);
  EXPECT_EQ(20,
            std::ranges::count_if(seen, [](const std::string& text) { return text.starts_with("Today"); }));
}

// A class writes to whoever has many old talks: the page shows their letters as she reads them.
TEST_F(TalkTest, OldTalksHideNoNewLetters) {
  db.change(
      "INSERT INTO players (account_id, server_num, created) WITH RECURSIVE n(i) AS "
      "(SELECT 100 UNION ALL SELECT i + 1 FROM n LIMIT 25) SELECT account_id, i, 0 FROM n, accounts "
      "WHERE account_id = :account_id",
      other);
  db.change(
      "INSERT INTO messages (from_id, to_id, msg_content, time) SELECT :user_id, user_id, 'Bye', 0 "
      "FROM players WHERE server_num >= 100",
      player);
  for (int i = 0; i < 8; ++i) {
    Json::Value pupil = newPlayer("Pupil" + std::string(1, static_cast<char>('a' + i)));
    pupil["buddy_id"] = player["user_id"];
    pupil["text"] = "Hello";
    EXPECT_EQ(2, resultOf("newmsg_write.php", pupil));
  }
  for (int look = 0; look < 4; ++look) {
    const Json::Value page = send("newmsg_userlist.php", "{'count':20,'index':0}");
    for (const Json::Value& row : page["msg_list"])
      send("newmsg_list.php", "{'count':20,'buddy_id':" + row["buddy_id"].asString() + "}");
  }
  EXPECT_FALSE(db.has("SELECT 1 FROM messages WHERE to_id = :user_id AND NOT msg_isread", player));

  // Nor do new letters hide the talk that she has just had.
  db.change(
      "INSERT INTO friends (user_id, buddy_id, is_chosen) SELECT :user_id, user_id, 1 "
      "FROM players WHERE server_num >= 100",
      player);
  db.change(
      "INSERT INTO messages (from_id, to_id, msg_content, time) SELECT user_id, :user_id, 'Hi', 0 "
      "FROM players WHERE server_num >= 100",
      player);
  EXPECT_EQ(2, result("newmsg_write.php", "{" + to(other) + ",'text':'See you!'}"));
  const Json::Value page = send("newmsg_userlist.php", "{'count':20,'index':0}")["msg_list"];
  EXPECT_EQ("Theo", page[0]["nickname"].asString());
}

TEST_F(TalkTest, ABoardShowsOnlySoManyLines) {
  server.command("place 70470 15 15");
  enter();
  std::string lines = "Feed my hens,\\nplease";
  for (int i = 0; i < 70; ++i) lines += i % 2 ? "\\n" : "\u2028";
  EXPECT_EQ(1, result("write_msg_object.php", "{" + thing(70470) + ",'message':'" + lines + "!'}"));
  const std::string shown =
      db.row("SELECT message FROM things WHERE object_no = 70470 AND user_id = :user_id", player)["message"]
          .asString();
  EXPECT_EQ("Feed my hens,\nplease", shown.substr(0, 20));
  EXPECT_EQ(9, std::ranges::count(shown, '\n'));
  EXPECT_EQ(std::string::npos, shown.find("\u2028"));
}

TEST_F(TalkTest, NobodyReadsOrWritesForOthers) {
  for (const char* endpoint :
       {"newmsg_userlist.php", "newmsg_list.php", "newmsg_write.php", "newmsg_userdelete.php",
        "newmsg_block.php", "newvisitor_write.php", "newvisitor_delete.php", "newvisitor_reject.php",
        "newbuddy_delete.php", "newprofile_mini.php"}) {
    Json::Value request = json("{'index':1,'count':5,'text':'a','owner_id':1,'target_id':1,'buddy_id':1}");
    request["user_id"] = player["user_id"];
    request["user_key"] = other["user_key"];
    EXPECT_EQ(99, resultOf(endpoint, request)) << endpoint;
  }
}

TEST_F(TalkTest, ProfilesTellWhoSomebodyIs) {
  const std::string pile = "\u0301\u0301\u0301\u0301";  // more would climb out of the line
  const std::string card = "{" + to(other) + ",'language_type':2}";
  EXPECT_EQ(0, number(send("newprofile_mini.php", card)["buddy_relation"]));
  EXPECT_EQ(1, result("newbuddy_add.php", "{" + to(other) + "}"));
  send("visit_user.php", "{" + to(other) + ",'from':1}");
  EXPECT_EQ(1, number(theirs("newprofile_modify.php",
                             "{'user_area':'Seoul','sex':1,'birth':1990,'nation_type':1,"
                             "'comment':'one\\ntwo\u2028three" +
                                 pile + pile + "'}")["result"]));
  const Json::Value theo = send("newprofile_mini.php", card);
  EXPECT_EQ("one two three" + pile, theo["user_state"].asString());  // one paragraph
  EXPECT_EQ(1990, number(theo["user_age"]));
  EXPECT_EQ(1, number(theo["buddy_relation"]));
  EXPECT_EQ(1, number(theo["friend"]) - 1);         // and Olive
  EXPECT_EQ(1, number(theo["today_visitor"]) - 2);  // the first neighbours had been there
  EXPECT_EQ(1, result("newbuddy_delete.php", "{" + to(other) + "}"));
  EXPECT_EQ(0, number(send("newprofile_mini.php", card)["buddy_relation"]));
}

TEST_F(TalkTest, StrangeSignsStayInTheirLine) {
  const std::string below = "\u17d2\u1780";  // a Khmer letter
  const struct {
    std::string written, kept;
  } cases[] = {
      {"a\u0301\u0301\u0301\u0301\u200c\u0301\u0301 b\u0301",
       "a\u0301\u0301\u0301\u0301\u200c b\u0301"},  // joined marks
      {"\u1780" + below + below + below + below + below, "\u1780" + below + below + below + below + "\u1780"},
      {"ស្ត្រី", "ស្ត្រី"},
      {"می\u200cخواهم", "می\u200cخواهم"},
      {"👩\u200d❤\ufe0f\u200d👨", "👩\u200d❤\ufe0f\u200d👨"},
  };
  for (const auto& c : cases) {
    theirs("newprofile_modify.php",
           "{'user_area':'','sex':1,'birth':9999,'nation_type':1,'comment':'" + c.written + "'}");
    const Json::Value theo = send("newprofile_mini.php", "{" + to(other) + ",'language_type':2}");
    EXPECT_EQ(c.kept, theo["user_state"].asString());
    EXPECT_EQ(0, number(theo["user_age"]));
  }
}

}  // namespace
