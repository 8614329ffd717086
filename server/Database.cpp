#include "Database.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>

#include "Classes/core/ObjectKindsSql.h"

namespace {

// Only ever add a step at the end: a file remembers how many it has had.
const char* const kSteps[] = {
    R"(
    CREATE TABLE settings (name TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;
    CREATE TABLE accounts (
      account_id TEXT PRIMARY KEY,
      server_num INTEGER NOT NULL DEFAULT 0,  -- where it plays
      state INTEGER NOT NULL DEFAULT 0,        -- 1 and 2: barred, with the game-center texts 1 and 2
      with_reason INTEGER NOT NULL DEFAULT 0,  -- above 0: closed, 1 by the player, others by the operator
      login_time INTEGER NOT NULL DEFAULT 0,
      login_from TEXT NOT NULL DEFAULT ''
    );
    CREATE TABLE links (
      confirm_type INTEGER NOT NULL,  -- 1 and 2 game services, 3 social network
      confirm_id TEXT NOT NULL,
      account_id TEXT NOT NULL REFERENCES accounts,
      PRIMARY KEY (confirm_type, confirm_id)
    ) WITHOUT ROWID;
    CREATE INDEX links_account ON links (account_id);
    CREATE TABLE players (
      user_id INTEGER PRIMARY KEY AUTOINCREMENT,
      account_id TEXT NOT NULL REFERENCES accounts,
      server_num INTEGER NOT NULL,
      created INTEGER NOT NULL,
      signed_up INTEGER NOT NULL DEFAULT 0,  -- the game server knows the player
      user_key TEXT NOT NULL DEFAULT '',     -- the session key of the latest game login
      nickname TEXT NOT NULL DEFAULT '',
      user_sex INTEGER NOT NULL DEFAULT 0,
      user_age INTEGER NOT NULL DEFAULT 0,
      user_state TEXT NOT NULL DEFAULT '',
      user_area TEXT NOT NULL DEFAULT '',
      nation_type INTEGER NOT NULL DEFAULT 0,
      photo TEXT NOT NULL DEFAULT '',
      language_type INTEGER NOT NULL DEFAULT 0,
      pushid TEXT NOT NULL DEFAULT '',
      push_type INTEGER NOT NULL DEFAULT 0,
      last_login INTEGER NOT NULL DEFAULT 0,
      gold INTEGER NOT NULL DEFAULT 0,
      coupon INTEGER NOT NULL DEFAULT 0,
      xp INTEGER NOT NULL DEFAULT 0,
      level INTEGER NOT NULL DEFAULT 1,
      UNIQUE (account_id, server_num)
    );
    INSERT INTO sqlite_sequence VALUES ('players', 100000);  -- ids of one length
    CREATE INDEX players_nickname ON players (server_num, nickname);
    CREATE TABLE photos (name TEXT PRIMARY KEY, picture TEXT NOT NULL);
    CREATE TABLE orders (
      order_id TEXT PRIMARY KEY,
      user_id INTEGER NOT NULL REFERENCES players,
      item_id INTEGER NOT NULL,
      gold INTEGER NOT NULL,
      coupon INTEGER NOT NULL,
      time INTEGER NOT NULL
    );
    )",
    R"(
    ALTER TABLE players ADD COLUMN user_type INTEGER NOT NULL DEFAULT 1;  -- 3: the game's own people
    ALTER TABLE players ADD COLUMN farm_level INTEGER NOT NULL DEFAULT 1;
    ALTER TABLE players ADD COLUMN store_level INTEGER NOT NULL DEFAULT 1;
    ALTER TABLE players ADD COLUMN material1 INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE players ADD COLUMN material2 INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE players ADD COLUMN material3 INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE players ADD COLUMN material4 INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE players ADD COLUMN batch_count INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE players ADD COLUMN day INTEGER NOT NULL DEFAULT 0;         -- the last one with a login
    ALTER TABLE players ADD COLUMN days INTEGER NOT NULL DEFAULT 0;        -- how many in a row
    ALTER TABLE players ADD COLUMN guests_time INTEGER NOT NULL DEFAULT 0; -- guests have been served until then
    ALTER TABLE players ADD COLUMN bonus_time INTEGER NOT NULL DEFAULT 0;  -- presents have been growing since
    ALTER TABLE players ADD COLUMN rating_time INTEGER NOT NULL DEFAULT 0; -- when to ask for a rating again
    ALTER TABLE players ADD COLUMN luck INTEGER NOT NULL DEFAULT 0;        -- where the player's draws stand

    CREATE TABLE things (  -- all that stands on farms and in restaurants
      object_key INTEGER PRIMARY KEY AUTOINCREMENT,
      user_id INTEGER NOT NULL REFERENCES players,
      object_no INTEGER NOT NULL,
      x INTEGER NOT NULL,  -- the corner with the largest coordinates
      y INTEGER NOT NULL,
      direction INTEGER NOT NULL DEFAULT 0,
      installed INTEGER NOT NULL DEFAULT 1,   -- 0 while it is being built
      start_time INTEGER NOT NULL DEFAULT 0,  -- of what grows or cooks there, 0 for nothing
      end_time INTEGER NOT NULL DEFAULT 0,
      goods_no INTEGER NOT NULL DEFAULT 0,    -- the dish on a keep table
      goods_count INTEGER NOT NULL DEFAULT 0,
      sales_volume INTEGER NOT NULL DEFAULT 0,  -- sold and not yet paid for
      tip_count INTEGER NOT NULL DEFAULT 0,
      sales_time INTEGER NOT NULL DEFAULT 0,  -- when its sales were counted last
      present_time INTEGER NOT NULL DEFAULT 0,  -- when its last present was taken
      message TEXT NOT NULL DEFAULT ''
    );
    CREATE INDEX things_user ON things (user_id, object_no);
    CREATE TABLE stock (  -- what a player owns besides
      user_id INTEGER NOT NULL REFERENCES players,
      item_type INTEGER NOT NULL,  -- 0 objects, 2 items
      item_no INTEGER NOT NULL,
      count INTEGER NOT NULL,
      PRIMARY KEY (user_id, item_type, item_no)
    ) WITHOUT ROWID;
    CREATE TABLE deeds (  -- what a player has done, all in all
      user_id INTEGER NOT NULL REFERENCES players,
      deed TEXT NOT NULL,
      target INTEGER NOT NULL,  -- 0: of all kinds
      count INTEGER NOT NULL,
      PRIMARY KEY (user_id, deed, target)
    ) WITHOUT ROWID;
    CREATE TABLE missions (
      user_id INTEGER NOT NULL REFERENCES players,
      mission_no INTEGER NOT NULL,
      state INTEGER NOT NULL DEFAULT 0,  -- 0 new, 1 running, 2 bought off, 3 over
      done_before INTEGER NOT NULL DEFAULT 0,  -- the deeds that do not count for it
      PRIMARY KEY (user_id, mission_no)
    ) WITHOUT ROWID;
    CREATE TABLE awards (
      user_id INTEGER NOT NULL REFERENCES players,
      award_no INTEGER NOT NULL,
      level INTEGER NOT NULL,  -- how many of its four medals are collected
      PRIMARY KEY (user_id, award_no)
    ) WITHOUT ROWID;
    CREATE TABLE unlocked (
      user_id INTEGER NOT NULL REFERENCES players,
      object_no INTEGER NOT NULL,
      PRIMARY KEY (user_id, object_no)
    ) WITHOUT ROWID;
    CREATE TABLE friends (  -- one row each way
      user_id INTEGER NOT NULL REFERENCES players,
      buddy_id INTEGER NOT NULL REFERENCES players,
      visited INTEGER NOT NULL DEFAULT 0,   -- when the player was there last
      care_time INTEGER NOT NULL DEFAULT 0, -- when the player helped there last
      PRIMARY KEY (user_id, buddy_id)
    ) WITHOUT ROWID;
    CREATE TABLE helps (  -- friends who care for a field or cook for the owner
      help_no INTEGER PRIMARY KEY,
      kind INTEGER NOT NULL,  -- 0 care, 1 crew
      owner_id INTEGER NOT NULL REFERENCES players,
      helper_id INTEGER NOT NULL REFERENCES players,
      object_key INTEGER NOT NULL,
      object_no INTEGER NOT NULL,
      asked INTEGER NOT NULL,
      start_time INTEGER NOT NULL DEFAULT 0,  -- 0 until the owner accepts
      end_time INTEGER NOT NULL               -- of the work, or of the chance to accept
    );
    CREATE INDEX helps_object ON helps (object_key);
    CREATE INDEX helps_helper ON helps (helper_id);
    CREATE TABLE news (  -- gifts and the ends of crew work
      news_no INTEGER PRIMARY KEY,
      user_id INTEGER NOT NULL REFERENCES players,
      kind INTEGER NOT NULL,  -- 0 gift, 1 crew paid, 2 crew sent home
      told INTEGER NOT NULL DEFAULT 0,
      other_id TEXT NOT NULL,
      nickname TEXT NOT NULL,
      msg_type INTEGER NOT NULL DEFAULT 0,  -- 1: from the operator
      title TEXT NOT NULL DEFAULT '',
      msg TEXT NOT NULL DEFAULT '',
      type INTEGER NOT NULL DEFAULT 0,  -- of a gift: 1 gold, 2 coupons, 3 objects
      object_no INTEGER NOT NULL DEFAULT 0,
      count INTEGER NOT NULL DEFAULT 0,
      xp INTEGER NOT NULL DEFAULT 0,
      gold INTEGER NOT NULL DEFAULT 0,
      time INTEGER NOT NULL
    );
    CREATE INDEX news_user ON news (user_id, told);
    CREATE TABLE push_options (
      user_id INTEGER NOT NULL REFERENCES players,
      push_no INTEGER NOT NULL,
      push_state INTEGER NOT NULL,
      PRIMARY KEY (user_id, push_no)
    ) WITHOUT ROWID;
    )",
    R"(
    CREATE TABLE answers (  -- given lately, in case one got lost and the request comes again
      user_id INTEGER NOT NULL REFERENCES players,
      endpoint TEXT NOT NULL,
      key TEXT NOT NULL,
      answer TEXT NOT NULL,
      time INTEGER NOT NULL,
      PRIMARY KEY (user_id, endpoint, key)
    ) WITHOUT ROWID;
    -- A crew's dish may be off the stove before the crew comes for its pay.
    ALTER TABLE helps ADD COLUMN at_work INTEGER NOT NULL DEFAULT 1;
    )",
    R"(
    ALTER TABLE players ADD COLUMN neighbour INTEGER NOT NULL DEFAULT 0;   -- which of the game's own people this is
    ALTER TABLE players ADD COLUMN offer_time INTEGER NOT NULL DEFAULT 0;  -- when neighbours look in again
    CREATE INDEX players_neighbour ON players (neighbour) WHERE neighbour > 0;
    CREATE TABLE messages (
      idx_message_id INTEGER PRIMARY KEY,
      from_id INTEGER NOT NULL REFERENCES players,
      to_id INTEGER NOT NULL REFERENCES players,
      msg_content TEXT NOT NULL,
      time INTEGER NOT NULL,
      msg_isread INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX messages_to ON messages (to_id, msg_isread);
    )",
    R"(
    CREATE TABLE tasks (  -- missions that pass: of the day and of the season
      user_id INTEGER NOT NULL REFERENCES players,
      kind INTEGER NOT NULL,    -- 0 of the day, 1 of the season
      period INTEGER NOT NULL,  -- which day or season
      no INTEGER NOT NULL,
      state INTEGER NOT NULL,   -- 0 new, 1 running, 2 rewarded
      done_before INTEGER NOT NULL,
      PRIMARY KEY (user_id, kind, period, no)
    ) WITHOUT ROWID;
    )",
    R"(
    CREATE TABLE redeemed (  -- promotion codes, each once for a player
      user_id INTEGER NOT NULL REFERENCES players,
      no INTEGER NOT NULL,
      PRIMARY KEY (user_id, no)
    ) WITHOUT ROWID;
    )",
    R"(
    CREATE TABLE posts (  -- on the boards where visitors write
      idx_visitor INTEGER PRIMARY KEY AUTOINCREMENT,
      owner_id INTEGER NOT NULL REFERENCES players,
      writer_id INTEGER NOT NULL REFERENCES players,
      text TEXT NOT NULL,
      time INTEGER NOT NULL,
      visit_isread INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX posts_owner ON posts (owner_id, idx_visitor);
    CREATE INDEX posts_writer ON posts (writer_id, time);
    CREATE TABLE blocks (
      block_no INTEGER PRIMARY KEY AUTOINCREMENT,
      user_id INTEGER NOT NULL REFERENCES players,
      other_id INTEGER NOT NULL REFERENCES players,
      kind INTEGER NOT NULL,  -- what the other may not do: 0 write on the board, 1 send messages
      UNIQUE (user_id, kind, other_id)
    );
    CREATE TABLE visits (
      user_id INTEGER NOT NULL REFERENCES players,  -- whose restaurant it was
      visitor_id INTEGER NOT NULL REFERENCES players,
      day INTEGER NOT NULL,
      PRIMARY KEY (user_id, day, visitor_id)
    ) WITHOUT ROWID;
    -- Each of the two may throw a message away.
    ALTER TABLE messages ADD COLUMN from_gone INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE messages ADD COLUMN to_gone INTEGER NOT NULL DEFAULT 0;
    CREATE INDEX messages_from ON messages (from_id, to_id);
    )",
    R"(
    CREATE TABLE bingo (
      user_id INTEGER PRIMARY KEY REFERENCES players,
      board_no INTEGER NOT NULL,
      end_time INTEGER NOT NULL,
      cells INTEGER NOT NULL  -- a bit for each that is open
    );
    CREATE TABLE egg_machines (  -- everybody plays at the newest; what lies in it
      machine_no INTEGER PRIMARY KEY,
      white INTEGER NOT NULL,
      silver INTEGER NOT NULL,
      gold INTEGER NOT NULL
    );
    CREATE TABLE egg_winners (
      winner_no INTEGER PRIMARY KEY,
      user_id INTEGER NOT NULL REFERENCES players,
      egg_index INTEGER NOT NULL,
      object_no INTEGER NOT NULL
    );
    CREATE TABLE voyages (
      user_id INTEGER PRIMARY KEY REFERENCES players,
      spot INTEGER NOT NULL DEFAULT 0,        -- where the ship lies, or sails from
      state INTEGER NOT NULL DEFAULT 1,       -- 1 ready, 2 sailing, 3 at a closed box, 4 all islands seen
      whole_time INTEGER NOT NULL DEFAULT 0,  -- of the way under sail
      end_time INTEGER NOT NULL DEFAULT 0,    -- when it arrives, or may start again
      merchant INTEGER NOT NULL DEFAULT 0     -- a trade is on offer
    );
    CREATE TABLE roulette (
      user_id INTEGER PRIMARY KEY REFERENCES players,
      next_time INTEGER NOT NULL
    );
    )",
    R"(
    ALTER TABLE friends ADD COLUMN since INTEGER NOT NULL DEFAULT 0;
    CREATE TABLE topics (  -- on the boards for everybody, with their replies
      no INTEGER PRIMARY KEY AUTOINCREMENT,
      board INTEGER NOT NULL,
      answers INTEGER NOT NULL,  -- the text that this one replies to, or 0
      writer_id INTEGER NOT NULL REFERENCES players,
      text TEXT NOT NULL,
      language INTEGER NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX topics_answers ON topics (answers, no);
    CREATE TABLE week_starts (  -- of the rankings
      week INTEGER NOT NULL,
      code INTEGER NOT NULL,
      user_id INTEGER NOT NULL REFERENCES players,
      points INTEGER NOT NULL,
      PRIMARY KEY (week, code, user_id)
    ) WITHOUT ROWID;
    CREATE TABLE share_rewards (  -- that were taken
      user_id INTEGER NOT NULL REFERENCES players,
      reward_no INTEGER NOT NULL,
      PRIMARY KEY (user_id, reward_no)
    ) WITHOUT ROWID;
    )",
    R"(
    CREATE TABLE invitations (  -- to friends on the platform
      user_id INTEGER NOT NULL REFERENCES players,
      friend TEXT NOT NULL,
      day INTEGER NOT NULL
    );
    CREATE INDEX invitations_user ON invitations (user_id, friend);
    )",
    R"(
    ALTER TABLE friends ADD COLUMN is_new INTEGER NOT NULL DEFAULT 0;  -- the buddy asked, and nobody has told the user
    )",
    R"(
    ALTER TABLE tasks ADD COLUMN level INTEGER NOT NULL DEFAULT 1;  -- of the player when it began
    )",
    R"(
    -- login_time goes on with every request of the game. When and where the account itself was opened last:
    ALTER TABLE accounts ADD COLUMN opened_time INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN opened_from TEXT NOT NULL DEFAULT '';
    ALTER TABLE players ADD COLUMN key_before TEXT NOT NULL DEFAULT '';  -- what the session went on from
    )",
    R"(
    CREATE TABLE courses (  -- main dishes, side dishes and drinks
      user_id INTEGER NOT NULL REFERENCES players,
      course INTEGER NOT NULL,
      fed_until INTEGER NOT NULL,  -- who has come by then has bought one
      PRIMARY KEY (user_id, course)
    ) WITHOUT ROWID;
    ALTER TABLE things DROP COLUMN sales_time;
    -- When the game saw the dish, a crew would have come too late: then finishing it has another price.
    ALTER TABLE things ADD COLUMN crew_missed INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN entered INTEGER NOT NULL DEFAULT 0;  -- the game, since it was opened
    CREATE TABLE cares (  -- whoever has helped rests, whether they are still friends or not
      helper_id INTEGER NOT NULL REFERENCES players,
      owner_id INTEGER NOT NULL REFERENCES players,
      time INTEGER NOT NULL,
      PRIMARY KEY (helper_id, owner_id)
    ) WITHOUT ROWID;
    INSERT INTO cares SELECT user_id, buddy_id, care_time FROM friends WHERE care_time > 0;
    ALTER TABLE friends DROP COLUMN care_time;
    CREATE TABLE parted (  -- friendships that the user has ended: only the user can begin them again
      user_id INTEGER NOT NULL REFERENCES players,
      other_id INTEGER NOT NULL REFERENCES players,
      PRIMARY KEY (user_id, other_id)
    ) WITHOUT ROWID;
    ALTER TABLE friends ADD COLUMN is_chosen INTEGER NOT NULL DEFAULT 1;  -- 0: only the buddy wished it
    UPDATE friends SET is_chosen = 0 WHERE is_new > 0;
    )",
    R"(
    -- From when the publisher's players and Kakao's were known by the same ids: whose the link is, nobody can tell.
    ALTER TABLE links ADD COLUMN is_unclear INTEGER NOT NULL DEFAULT 0;
    UPDATE links SET is_unclear = 1 WHERE confirm_type = 2;
    )",
    "DELETE FROM week_starts",  // Weeks begin on Mondays now, and neighbours get on faster.
    "CREATE INDEX answers_time ON answers (time)",
    R"(
    ALTER TABLE accounts ADD COLUMN opened_by TEXT NOT NULL DEFAULT '';  -- the device; an older game does not say
    CREATE INDEX players_created ON players (created);
    CREATE INDEX messages_sent ON messages (from_id, time);
    )",
    R"(
    CREATE TABLE proven_ids (
      confirm_type INTEGER NOT NULL,
      confirm_id TEXT NOT NULL,
      PRIMARY KEY (confirm_type, confirm_id)) WITHOUT ROWID;
    )",
};

// What stands somewhere with its record, and the same with the friend who helps there.
const char kPlaced[] = R"(
    CREATE TEMP VIEW placed AS SELECT * FROM things JOIN fixedObjectT ON no = object_no;
    CREATE TEMP VIEW tended AS
      SELECT placed.*, helper_id, nickname AS helper, helps.start_time AS help_start, helps.end_time AS help_end
      FROM placed LEFT JOIN helps ON helps.object_key = placed.object_key AND at_work
        LEFT JOIN players ON players.user_id = helper_id;
    )";

}  // namespace

bool Database::open(const std::filesystem::path& file) {
  close();
  // Made here first, because it holds session keys and SQLite would let others read it.
  ::close(::open(file.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, 0600));
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI;
  if (sqlite3_open_v2(file.c_str(), &handle, flags, nullptr) != SQLITE_OK) return close(), false;
  sqlite3_busy_timeout(handle, 5000);
  addKindFunctions(handle);
  auto execute = [this](const std::string& sql) {
    if (sqlite3_exec(handle, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) fail("open");
  };
  execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
  int done = row("PRAGMA user_version")["user_version"].asInt();
  for (int step = done; step < static_cast<int>(std::size(kSteps)) && !failed; ++step) {
    begin();
    execute(kSteps[step]);
    execute("PRAGMA user_version = " + std::to_string(step + 1));
    end(true);
  }
  return !failed || (close(), false);
}

bool Database::attachContent(const std::filesystem::path& directory) {
  failed = false;
  for (const char* name : {"datadb", "rulesdb"}) {
    std::string address = "file:";
    for (char c : (directory / name).string()) {
      address += c == '%' ? "%25" : c == '?' ? "%3f" : c == '#' ? "%23" : std::string(1, c);
    }
    Json::Value values;
    values["file"] = address + "?mode=ro";
    values["name"] = name;
    rows("ATTACH :file AS :name", values);
  }
  if (!failed && sqlite3_exec(handle, kPlaced, nullptr, nullptr, nullptr) != SQLITE_OK) fail(kPlaced);
  content = directory;
  if (failed) blameContent();
  return !failed;
}

void Database::close() {
  for (auto& [sql, statement] : statements) sqlite3_finalize(statement);
  statements.clear();
  sqlite3_close(handle);
  handle = nullptr;
  failed = false;
}

void Database::begin() {
  failed = false;
  rows("BEGIN IMMEDIATE");
}

bool Database::end(bool keep) {
  if (keep && !failed) rows("COMMIT");
  if (handle && !sqlite3_get_autocommit(handle)) sqlite3_exec(handle, "ROLLBACK", nullptr, nullptr, nullptr);
  return !failed;
}

Json::Value Database::row(const char* sql, const Json::Value& values) {
  Json::Value all = rows(sql, values);
  return all.empty() ? Json::Value() : all[0];
}

int Database::change(const char* sql, const Json::Value& values) {
  rows(sql, values);
  return handle ? sqlite3_changes(handle) : 0;
}

int64_t Database::lastKey() const { return handle ? sqlite3_last_insert_rowid(handle) : 0; }
int Database::changes() const { return handle ? sqlite3_total_changes(handle) : 0; }

Json::Value Database::rows(const char* sql, const Json::Value& values) {
  Json::Value rows(Json::arrayValue);
  sqlite3_stmt* statement = prepare(sql);
  if (!statement) return rows;
  bind(statement, values);
  int state;
  while ((state = sqlite3_step(statement)) == SQLITE_ROW) {
    Json::Value row(Json::objectValue);
    for (int i = 0; i < sqlite3_column_count(statement); ++i) {
      Json::Value& cell = row[sqlite3_column_name(statement, i)];
      if (sqlite3_column_type(statement, i) == SQLITE_INTEGER) {
        cell = Json::Int64(sqlite3_column_int64(statement, i));
      } else if (auto text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i))) {
        cell = Json::Value(text, text + sqlite3_column_bytes(statement, i));
      }
    }
    rows.append(std::move(row));
  }
  if (state != SQLITE_DONE) fail(sql);
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  return rows;
}

sqlite3_stmt* Database::prepare(const char* sql) {
  sqlite3_stmt*& statement = statements[sql];
  if (statement) return statement;
  if (!handle || sqlite3_prepare_v2(handle, sql, -1, &statement, nullptr) != SQLITE_OK) {
    fail(sql);
    if (!content.empty() && sqlite3_errcode(handle) == SQLITE_ERROR) blameContent();
  }
  return statement;
}

// A table or column is missing, and the server's own are always up to date.
void Database::blameContent() {
  std::fprintf(stderr,
               "server: the content in %s is missing or older than this program, so requests are refused. "
               "./play makes it anew.\n",
               content.c_str());
}

void Database::bind(sqlite3_stmt* statement, const Json::Value& values) {
  for (int place = 1; place <= sqlite3_bind_parameter_count(statement); ++place) {
    const Json::Value& value = values[sqlite3_bind_parameter_name(statement, place) + 1];
    const char *begin, *end;
    if (value.isInt64()) {
      sqlite3_bind_int64(statement, place, value.asInt64());
    } else if (value.getString(&begin, &end)) {
      sqlite3_bind_text64(statement, place, begin, static_cast<size_t>(end - begin), SQLITE_TRANSIENT,
                          SQLITE_UTF8);
    } else {
      fail(sqlite3_bind_parameter_name(statement, place));  // a value that nobody gave
    }
  }
}

// The statement's text holds no values, so it may be logged.
void Database::fail(const char* where) {
  failed = true;
  std::fprintf(stderr, "server: %s in: %.120s\n", handle ? sqlite3_errmsg(handle) : "no database", where);
}
