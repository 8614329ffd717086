#include "Database.h"

#include <cstdio>

namespace {

// Only ever add a step at the end: a file remembers how many it has had.
const char* const kSteps[] = {
    R"(
    CREATE TABLE settings (name TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;
    CREATE TABLE accounts (
      account_id TEXT PRIMARY KEY,
      server_num INTEGER NOT NULL,
      state INTEGER NOT NULL DEFAULT 0,        -- 1 and 2: barred, with the game-center texts 1 and 2
      with_reason INTEGER NOT NULL DEFAULT 0,  -- above 0: closed, 1 to 5 by the operator, 6 by the player
      login_time INTEGER NOT NULL,
      login_from TEXT NOT NULL
    );
    CREATE TABLE links (
      confirm_type INTEGER NOT NULL,  -- 1 and 2 game services, 3 social network, 4 messenger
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
};

}  // namespace

bool Database::open(const std::filesystem::path& file) {
  close();
  if (sqlite3_open(file.c_str(), &handle) != SQLITE_OK) return close(), false;
  sqlite3_busy_timeout(handle, 5000);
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

bool Database::openReadOnly(const std::filesystem::path& file) {
  close();
  return sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READONLY, nullptr) == SQLITE_OK ||
         (close(), false);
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

sqlite3_stmt* Database::prepare(const char* sql) {
  auto [entry, added] = statements.try_emplace(sql, nullptr);
  if (added && sqlite3_prepare_v2(handle, sql, -1, &entry->second, nullptr) != SQLITE_OK) fail(sql);
  return entry->second;
}

Json::Value Database::run(sqlite3_stmt* statement) {
  Json::Value rows(Json::arrayValue);
  if (!statement) return failed = true, rows;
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
  if (state != SQLITE_DONE) fail(sqlite3_sql(statement));
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  return rows;
}

// The statement's text holds no values, so it may be logged.
void Database::fail(const char* where) {
  failed = true;
  std::fprintf(stderr, "server: %s in: %.80s\n", handle ? sqlite3_errmsg(handle) : "no database", where);
}
