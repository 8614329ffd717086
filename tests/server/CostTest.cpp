// What a request costs all others, on a server with many players, when a stranger asks for as much as he may.
#include <sqlite3.h>

#include "PlayTest.h"
#include "server/Request.h"
#include "server/requests/Families.h"

namespace {

// What SQLite does is counted, on every connection that is opened from now on: a clock would tell how busy
// the machine is.
int64_t steps = 0;
int countSteps(sqlite3* db, char**, const sqlite3_api_routines*) {
  constexpr int kStep = 100;
  sqlite3_progress_handler(
      db, kStep, [](void*) { return steps += kStep, 0; }, nullptr);
  return SQLITE_OK;
}

class CostTest : public PlayTest {
 protected:
  void SetUp() override {
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(countSteps));
    PlayTest::SetUp();
    ids["user_id"] = Json::Int64(number(player["user_id"]));
    ids["now"] = Json::Int64(now);
  }
  void TearDown() override {
    sqlite3_reset_auto_extension();
    PlayTest::TearDown();
  }

  void fill(const std::string& sql) { db.change(sql.c_str(), ids); }

  // The most of what the field takes.
  static Json::Value mostOf(const Field& field) {
    const std::string name = field.name;
    if (field.kind == Field::Text)
      return std::string(static_cast<size_t>(std::min<int64_t>(field.most, 4000)), 'a');
    if (field.kind == Field::Number) {
      constexpr int kSomebody = 100'020;
      return name == "count"         ? Json::Int64(field.most)
             : name == "index"       ? 0
             : name.ends_with("_id") ? kSomebody
                                     : Json::Int64(std::clamp<int64_t>(1, field.least, field.most));
    }
    Json::Value list(Json::arrayValue);
    for (int i = 0; i < field.most; ++i) {
      Json::Value entry;
      for (const char* id : {"object_key", "user_id", "food_count", "sales_volume"}) entry[id] = 100'010 + i;
      list.append(field.kind == Field::Texts ? entry["user_id"].asString() : entry);
    }
    return list;
  }

  Json::Value ids;
};

TEST_F(CostTest, NoRequestKeepsEverybodyWaiting) {
  const std::string crowd =
                        "WITH RECURSIVE crowd(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM crowd LIMIT 5000) ",
                    others = " FROM players WHERE neighbour = 0 AND user_id <> :user_id";
  fill("BEGIN");
  fill(crowd + "INSERT INTO accounts (account_id, server_num) SELECT i, 1 FROM crowd");
  fill(crowd +
       "INSERT INTO players (account_id, server_num, created, signed_up, nickname, last_login) "
       "SELECT i, 1, :now, 1, 'a' || i, :now FROM crowd");
  fill("INSERT INTO friends (user_id, buddy_id) SELECT :user_id, user_id" + others + " LIMIT 150");
  fill("INSERT INTO messages (from_id, to_id, msg_content, time) SELECT user_id, :user_id, 'Hi', :now" +
       others + " LIMIT 1000");
  fill("INSERT INTO posts (owner_id, writer_id, text, time) SELECT :user_id, user_id, 'Hi', :now" + others +
       " LIMIT 2000");
  fill(
      "INSERT INTO topics (board, answers, writer_id, text, language, time) SELECT 1, 0, user_id, 'Hi', 2, "
      ":now" +
      others);
  for (const char* period : {"0", "(4 * 86400 - :now) / 604800"})  // ever, and this week
    for (const char* deed : {"XP", "EARN_GOLD"})
      fill("INSERT OR IGNORE INTO deeds SELECT user_id, '" + std::string(deed) + "', " + period +
           ", user_id" + others);
  fill("INSERT INTO visits SELECT :user_id, user_id, :now / 86400" + others);
  fill("COMMIT");

  Content content;
  content.open(options.contentDirectory);
  for (const auto family : kFamilies) {
    for (const Request& request : family()) {
      Json::Value sent;
      for (const Field& field : request.fields) sent[field.name] = mostOf(field);
      for (const char* id : {"account_id", "user_id"}) sent[id] = player[id];
      sent["user_key"] = db.row("SELECT user_key FROM players WHERE user_id = :user_id", ids)["user_key"];
      sent["key"] = ++key;
      if (std::string(request.endpoint) == "user_sign_out.php") continue;
      Call call{db, content, ""};
      call.in["now"] = Json::Int64(now);
      call.in["address"] = call.in["home"] = "127.0.0.1";
      steps = 0;
      const Json::Value answer = answerRequest(request, sent, call);
      EXPECT_LT(steps, 100'000) << request.endpoint;
      EXPECT_NE("99", answer["result"].asString()) << request.endpoint;
      if (getenv("SHOW")) std::printf("%8ld %s\n", static_cast<long>(steps), request.endpoint);
    }
  }
}

// Friends of one's own making may write as much as they like, but each look into the mail reads it all.
TEST_F(CostTest, FriendsFillNoMailWithoutEnd) {
  const std::string friends = " FROM players WHERE neighbour > 0";
  fill("INSERT OR IGNORE INTO friends (user_id, buddy_id) SELECT :user_id, user_id" + friends);
  fill(
      "WITH RECURSIVE times(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM times LIMIT 12000) "
      "INSERT INTO messages (from_id, to_id, msg_content, time) SELECT user_id, :user_id, 'Hi', :now - 99 "
      "FROM times, (SELECT user_id" +
      friends + " LIMIT 1)");
  Json::Value theo = newPlayer("Theo");
  theo["buddy_id"] = player["user_id"];
  theo["text"] = "Hello";
  EXPECT_EQ(2, resultOf("newmsg_write.php", theo));
  const Json::Value mail = db.row("SELECT count(*) AS n FROM messages WHERE to_id = :user_id", ids);
  EXPECT_LE(mail["n"].asInt(), 10'000);
}

// So may players of one's own making to each other.
TEST_F(CostTest, MessagesOfOneHouseFillNoDisk) {
  Json::Value theo = newPlayer("Theo");
  theo["buddy_id"] = player["user_id"];
  theo["text"] = "Hello";
  ids["ben"] = newPlayer("Ben")["user_id"];
  fill(
      "WITH RECURSIVE times(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM times LIMIT 1100) "
      "INSERT INTO messages (from_id, to_id, msg_content, time) SELECT :ben, :user_id, 'Hi', :now FROM "
      "times");
  EXPECT_EQ(4, resultOf("newmsg_write.php", theo));
  fill(
      "UPDATE accounts SET login_from = 'elsewhere', made_from = 'elsewhere' "
      "WHERE account_id = (SELECT account_id FROM players WHERE user_id = :ben)");
  EXPECT_EQ(2, resultOf("newmsg_write.php", theo)) << "who lives elsewhere";
}

// Accounts cost nothing, and each may bring a photo.
TEST_F(CostTest, PhotosFillNoDisk) {
  fill("UPDATE players SET photo = 'mina.png', xp = 9 WHERE user_id = :user_id");
  fill("INSERT INTO photos VALUES ('mina.png', 'p')");
  fill("INSERT INTO accounts (account_id) SELECT 'a'");
  fill(
      "WITH RECURSIVE crowd(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM crowd LIMIT 10000) "
      "INSERT INTO players (account_id, server_num, created, photo) SELECT 'a', i, 0, i FROM crowd");
  fill("INSERT INTO photos SELECT photo, 'p' FROM players WHERE account_id = 'a'");
  Json::Value theo = profile("Theo");
  theo["photo"] =  // a single pixel
      "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
  EXPECT_EQ(1, resultOf("user_sign_up.php", theo));
  const auto count = [&](const std::string& what) {
    return db.row(("SELECT count(*) AS n FROM " + what).c_str())["n"].asInt();
  };
  EXPECT_GE(10'000, count("photos"));
  EXPECT_EQ(count("photos"), count("players WHERE photo <> ''")) << "who has lost his has none";
  EXPECT_EQ(2, count("players JOIN photos ON photo = name WHERE nickname IN ('Mina', 'Theo')"));
}

}  // namespace
