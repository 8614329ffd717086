// What a request costs all others, on a server with many players, when a stranger asks for as much as he may.
#include <sqlite3.h>

#include <set>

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

  // The most of what the field takes, about somebody or one of his things.
  struct Target {
    int64_t player, thing, no;
    std::string sign;  // what texts are made of
  };
  static Json::Value mostOf(const Field& field, const Target& target) {
    const std::string name = field.name;
    if (field.kind == Field::Text) {
      std::string text;
      while (static_cast<int64_t>(text.size() + target.sign.size()) <= std::min<int64_t>(field.most, 4000))
        text += target.sign;
      return text;
    }
    if (field.kind == Field::Number) {
      if (name == "index" || name == "order_type") return 0;  // from the start, and everybody's
      return name == "count"         ? Json::Int64(field.most)
             : name == "object_key"  ? Json::Int64(target.thing)
             : name == "object_no"   ? Json::Int64(target.no)
             : name.ends_with("_id") ? Json::Int64(target.player)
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

// A year has passed: who plays has friends, mail and a full farm, and everybody knows the neighbours.
TEST_F(CostTest, NoRequestKeepsEverybodyWaiting) {
  ids["olive"] = db.row("SELECT user_id FROM players WHERE neighbour = 1")["user_id"];
  const Json::Value field =
      db.row("SELECT object_key, object_no FROM placed WHERE user_id = :olive AND is_field(type)", ids);
  ids["field"] = field["object_key"];
  const std::string times = "WITH RECURSIVE times(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM times LIMIT ",
                    crowd = times + "5000) ",
                    others = " FROM players WHERE neighbour = 0 AND user_id <> :user_id ",
                    often = " FROM times JOIN players WHERE neighbour = 0 AND user_id <> :user_id ";
  db.begin();
  fill(crowd + "INSERT INTO accounts (account_id, server_num, login_from) SELECT i, 1, i FROM times");
  fill(crowd +
       "INSERT INTO players (account_id, server_num, created, signed_up, nickname, last_login, looks) "
       "SELECT i, 1, :now, 1, 'a' || i, :now, 'a' || i FROM times");
  fill(times + "20) INSERT INTO things (user_id, object_no, x, y) SELECT user_id, 140000, i, i" + often);
  fill("INSERT INTO friends (user_id, buddy_id) SELECT :user_id, user_id" + others + "LIMIT 150");
  fill(times +
       "100) INSERT INTO things (user_id, object_no, x, y) SELECT buddy_id, 140000, i, i FROM times JOIN "
       "friends WHERE user_id = :user_id");
  fill("INSERT OR IGNORE INTO friends (user_id, buddy_id) SELECT :olive, user_id" + others);
  fill(times + "5) INSERT INTO friends (user_id, buddy_id) SELECT user_id, user_id - i" + often +
       "AND user_id > 100100");
  fill("INSERT INTO messages (from_id, to_id, msg_content, time) SELECT user_id, :user_id, 'Hi', :now" +
       others + "LIMIT 1000");
  fill(times +
       "10) INSERT INTO messages (from_id, to_id, msg_content, time) SELECT :olive, user_id, 'Hi', 0" +
       often);
  fill("INSERT INTO posts (owner_id, writer_id, text, time) SELECT :user_id, user_id, 'Hi', :now" + others +
       "LIMIT 2000");
  fill(
      "INSERT INTO topics (board, answers, writer_id, text, language, time) SELECT 1, 0, user_id, 'Hi', 1, "
      ":now" +
      others + "LIMIT 1100");
  for (const char* period : {"0", "(4 * 86400 - :now) / 604800"})  // ever, and this week
    fill("INSERT OR IGNORE INTO deeds SELECT user_id, 'EARN_GOLD', " + (period + (", user_id" + others)));
  fill("INSERT INTO visits SELECT :user_id, user_id, :now / 86400" + others);
  fill(times + "20) INSERT OR IGNORE INTO visits SELECT :olive, user_id, :now / 86400 - i" + often);
  fill(
      "INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time) "
      "SELECT 0, :olive, user_id, :field, 10000, :now, :now + 1800" +
      others + "LIMIT 1000");
  fill(crowd +
       "INSERT INTO players (account_id, server_num, created, signed_up, nickname) "
       "SELECT i, 2, 0, 1, 'b' || i FROM times");  // who have left
  ASSERT_TRUE(db.end(true));

  Content content;
  content.open(options.contentDirectory);
  const Target targets[] = {
      {100'020, 1, 1, "a"},
      {ids["olive"].asInt64(), field["object_key"].asInt64(), field["object_no"].asInt64(), "\u200b"}};
  const auto ask = [&](const Request& request, const Target& target) {
    Json::Value sent;
    for (const Field& wanted : request.fields) sent[wanted.name] = mostOf(wanted, target);
    for (const char* id : {"account_id", "user_id"}) sent[id] = player[id];
    if (std::string(request.endpoint) == "get_request_info.php") sent["user_id"] = Json::Int64(target.player);
    sent["user_key"] = db.row("SELECT user_key FROM players WHERE user_id = :user_id", ids)["user_key"];
    sent["key"] = ++key;
    Call call{db, content, ""};
    call.in["now"] = Json::Int64(now);
    call.in["address"] = call.in["home"] = "127.0.0.1";
    steps = 0;
    const Json::Value answer = answerRequest(request, sent, call);
    EXPECT_LT(steps, 1'000'000) << request.endpoint << " about " << target.player;
    EXPECT_NE("99", answer["result"].asString()) << request.endpoint;
    if (getenv("SHOW")) std::printf("%8ld %s\n", static_cast<long>(steps), request.endpoint);
  };
  std::vector<Request> last;  // closes the account
  for (const Target& target : targets) {
    for (const auto family : kFamilies) {
      for (const Request& request : family()) {
        if (std::string(request.endpoint) == "user_sign_out.php")
          last = {request};
        else
          ask(request, target);
      }
    }
  }
  ask(last.at(0), targets[0]);
}

// Keys end at two thousand millions, for all players together.
TEST_F(CostTest, FloorsUseUpNoKeys) {
  server.command("give gold 100000");
  const auto lay = [this](const char* floor) {
    const Json::Value answer = send("object_all_install.php", "{'object_no':" + std::string(floor) + "}");
    std::set<int64_t> keys;
    for (const Json::Value& tile : answer["results"]["object_list"]) keys.insert(number(tile["object_key"]));
    return keys;
  };
  const std::set<int64_t> first = lay("170000");
  EXPECT_LT(50u, first.size());
  EXPECT_EQ(first, lay("170010"));
}

}  // namespace
