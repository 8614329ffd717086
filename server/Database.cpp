#include "Database.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstring>

#include "Classes/core/ObjectKindsSql.h"
#include "Tables.h"
#include "requests/Writing.h"

namespace {

const char kPlaced[] = "CREATE TEMP VIEW placed AS SELECT * FROM things JOIN fixedObjectT ON no = object_no;";

}  // namespace

bool Database::open(const std::filesystem::path& file) {
  close();
  trouble.clear();
  auto giveUp = [&](const std::string& why) {
    trouble = file.string() + ": " + why;
    close();
    return false;
  };
  // Lets only the owner read a new file, since it holds session keys.
  const int made = ::open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (made < 0) return giveUp(std::strerror(errno));
  ::close(made);
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI;
  if (sqlite3_open_v2(file.c_str(), &handle, flags, nullptr) != SQLITE_OK)
    return giveUp(sqlite3_errmsg(handle));
  sqlite3_busy_timeout(handle, 5000);
  addKindFunctions(handle);
  auto execute = [this](const std::string& sql) {
    return sqlite3_exec(handle, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
  };
  // Keeps an empty log when the file is closed: copied along, it replaces the log that another game has left.
  int keepsLog = 1;
  sqlite3_file_control(handle, "main", SQLITE_FCNTL_PERSIST_WAL, &keepsLog);
  if (!execute("PRAGMA journal_mode = WAL; PRAGMA journal_size_limit = 0; PRAGMA synchronous = NORMAL; "
               "PRAGMA foreign_keys = ON; BEGIN IMMEDIATE"))
    return giveUp(sqlite3_errmsg(handle));
  const int64_t version = row("PRAGMA user_version")["user_version"].asInt64();
  if (version != 0 && (version < kOldestVersion || version > kTablesVersion)) {
    return giveUp(
        "another version of the game has made this file. Play on with that one, or move the file away to "
        "begin anew");
  }
  std::string way = version == 0 ? kTables : "";
  for (int64_t from = version; from > 0 && from < kTablesVersion; ++from)
    way += kSteps[from - kOldestVersion];
  if (!way.empty() && !execute(way + "PRAGMA user_version = " + std::to_string(kTablesVersion)))
    return giveUp(sqlite3_errmsg(handle));
  // `looks` serves to find nicknames that look alike. Older versions computed it differently.
  if (version > 0 && !way.empty()) {
    for (Json::Value& player : rows("SELECT user_id, nickname FROM players WHERE looks <> ''")) {
      player["looks"] = looksOf(player["nickname"].asString());
      change("UPDATE players SET looks = :looks WHERE user_id = :user_id", player);
    }
  }
  return execute("COMMIT") || giveUp(sqlite3_errmsg(handle));
}

bool Database::attachContent(const std::filesystem::path& directory) {
  failed = false;
  for (const char* name : {"datadb", "languagedb", "rulesdb"}) {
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
  end(false);  // an exception may have left a transaction open
  failed = false;
  rows("BEGIN IMMEDIATE");
}

bool Database::end(bool keep) {
  if (keep && !failed) rows("COMMIT");
  if (handle && !sqlite3_get_autocommit(handle)) sqlite3_exec(handle, "ROLLBACK", nullptr, nullptr, nullptr);
  return !failed;
}

Json::Value Database::row(const char* sql, const Json::Value& values) {
  Json::Value all = read(sql, values, 1);
  return all.empty() ? Json::Value() : all[0];
}

int Database::change(const char* sql, const Json::Value& values) {
  rows(sql, values);
  return handle ? sqlite3_changes(handle) : 0;
}

int64_t Database::lastKey() const { return handle ? sqlite3_last_insert_rowid(handle) : 0; }
int Database::changes() const { return handle ? sqlite3_total_changes(handle) : 0; }

Json::Value Database::rows(const char* sql, const Json::Value& values) { return read(sql, values, UINT_MAX); }
bool Database::has(const char* sql, const Json::Value& values) { return !read(sql, values, 1).empty(); }

Json::Value Database::read(const char* sql, const Json::Value& values, unsigned most) {
  Json::Value rows(Json::arrayValue);
  sqlite3_stmt* statement = prepare(sql);
  if (!statement) return rows;
  bind(statement, values);
  int state = SQLITE_DONE;
  while (rows.size() < most && (state = sqlite3_step(statement)) == SQLITE_ROW) {
    Json::Value row(Json::objectValue);
    for (int i = 0; i < sqlite3_column_count(statement); ++i) {
      Json::Value& cell = row[sqlite3_column_name(statement, i)];
      if (sqlite3_column_type(statement, i) == SQLITE_INTEGER) {
        cell = int64_t{sqlite3_column_int64(statement, i)};
      } else if (auto text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i))) {
        cell = Json::Value(text, text + sqlite3_column_bytes(statement, i));
      }
    }
    rows.append(std::move(row));
  }
  if (state != SQLITE_DONE && state != SQLITE_ROW) fail(sql);
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  return rows;
}

sqlite3_stmt* Database::prepare(const char* sql) {
  sqlite3_stmt*& statement = statements[sql];
  if (statement) return statement;
  if (!handle || sqlite3_prepare_v2(handle, sql, -1, &statement, nullptr) != SQLITE_OK) {
    fail(sql);
  }
  return statement;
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
      fail(sqlite3_bind_parameter_name(statement, place));
    }
  }
}

void Database::fail(const char* where) {
  failed = true;
  std::fprintf(stderr, "server: %s in: %.120s\n", handle ? sqlite3_errmsg(handle) : "no database", where);
}
