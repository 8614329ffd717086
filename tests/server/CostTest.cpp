// No request may take long, even when a whole school class plays: the server answers one at a time.
#include <sqlite3.h>

#include "PlayTest.h"
#include "server/Request.h"
#include "server/requests/Families.h"

namespace {

// Counts SQLite's steps. Measured time would depend on the machine's other work.
int64_t steps = 0;
int countSteps(sqlite3* db, char**, const sqlite3_api_routines*) {
  constexpr int kStep = 100;
  sqlite3_progress_handler(
      db, kStep,
      [](void*) {
        steps += kStep;
        return 0;
      },
      nullptr);
  return SQLITE_OK;
}

class CostTest : public PlayTest {
 protected:
  void SetUp() override {
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(countSteps));
    PlayTest::SetUp();
  }
  void TearDown() override {
    sqlite3_reset_auto_extension();
    PlayTest::TearDown();
  }

  // Makes thirty pupils who have played for a year.
  void fillClass() {
    const std::string
        times = "WITH RECURSIVE times(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM times LIMIT ",
        pupils = " FROM times JOIN players WHERE neighbour = 0",
        pairs =
            " FROM players AS a JOIN players AS b ON a.user_id <> b.user_id AND b.neighbour = 0 "
            "WHERE a.neighbour = 0";
    for (const std::string& sql :
         {times + "30) INSERT INTO accounts (account_id, server_num) SELECT i, 1 FROM times",
          times + "30) INSERT INTO players (account_id, server_num, created, signed_up, nickname, looks) "
                  "SELECT i, 1, 0, 1, 'a' || i, 'a' || i FROM times",
          times + "500) INSERT INTO things (user_id, object_no, x, y) SELECT user_id, 140000, i, i" + pupils,
          times +
              "30) INSERT INTO things (user_id, object_no, x, y, goods_no, goods_count) "
              "SELECT user_id, 120000, i, 0, 201, 100" +
              pupils,
          times + "50) INSERT INTO posts (owner_id, writer_id, text, time) SELECT user_id, user_id, 'Hi', i" +
              pupils,
          times +
              "50) INSERT INTO topics (board, answers, writer_id, text, language, time) "
              "SELECT 1, 0, user_id, 'Hi', 1, i" +
              pupils,
          times + "300) INSERT INTO visits SELECT user_id, user_id, i" + pupils,
          "INSERT OR IGNORE INTO friends (user_id, buddy_id) SELECT a.user_id, b.user_id" + pairs,
          times +
              "50) INSERT INTO messages (from_id, to_id, msg_content, time) "
              "SELECT a.user_id, b.user_id, 'Hi', i FROM times JOIN" +
              pairs.substr(5)})
      db.change(sql.c_str());
  }

  // A value that the field accepts; texts and lists are long.
  Json::Value mostOf(const Field& field) {
    if (field.kind == Field::Text)
      return std::string(static_cast<size_t>(std::min<int64_t>(field.most, 100)), 'a');
    if (field.kind == Field::Number)
      return std::string(field.name) == "count" ? field.most
                                                : std::clamp<int64_t>(1, field.least, field.most);
    if (field.kind == Field::List)
      return db.rows(("SELECT object_key, user_id, 1 AS push_no FROM things "
                      "WHERE user_id = :user_id AND object_no = 120000 LIMIT " +
                      std::to_string(field.most))
                         .c_str(),
                     player);
    Json::Value texts(Json::arrayValue);
    while (texts.size() < field.most) texts.append(std::to_string(texts.size()));
    return texts;
  }
};

TEST_F(CostTest, NoRequestKeepsAClassWaiting) {
  fillClass();
  Content content;
  content.open(options.contentDirectory);
  const Json::Value friends = db.row("SELECT user_id FROM players WHERE nickname = 'a7'");
  for (const auto family : kFamilies) {
    for (const Request& request : family()) {
      if (std::string(request.endpoint) == "user_sign_out.php") continue;
      Json::Value sent;
      for (const Field& field : request.fields) sent[field.name] = mostOf(field);
      for (const char* id : {"buddy_id", "owner_id", "target_id"}) sent[id] = friends["user_id"];
      for (const char* id : {"account_id", "user_id"}) sent[id] = player[id];
      sent["user_key"] = db.row("SELECT user_key FROM players WHERE user_id = :user_id", player)["user_key"];
      sent["key"] = ++key;
      sent["index"] = 0;
      Call call{db, content, ""};
      call.in["now"] = now.load();
      call.in["home"] = "";
      steps = 0;
      const Json::Value answer = answerRequest(request, sent, call);
      EXPECT_LT(steps, 500'000) << request.endpoint;
      EXPECT_NE(LoginNoLongerValid, numberOf(answer["result"])) << request.endpoint;
      if (getenv("SHOW")) std::printf("%8ld %s\n", static_cast<long>(steps), request.endpoint);
    }
  }
}

}  // namespace
