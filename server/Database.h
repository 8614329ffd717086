// The server's SQLite file. Rows come as JSON objects named after their columns, so that a list can go into
// an answer as it stands.
#pragma once

#include <json/value.h>
#include <sqlite3.h>

#include <filesystem>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>

class Database {
 public:
  Database() = default;
  ~Database() { close(); }
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  // Opens or makes the file and brings its tables up to date.
  bool open(const std::filesystem::path& file);
  bool openReadOnly(const std::filesystem::path& file);
  void close();

  // An array of objects, one for each row.
  template <typename... Values>
  Json::Value rows(const char* sql, const Values&... values) {
    sqlite3_stmt* statement = prepare(sql);
    int place = 0;
    (bind(statement, ++place, values), ...);
    return run(statement);
  }
  // The first row, or null. Keep it in a const value: reading a member that is missing would add it
  // otherwise.
  template <typename... Values>
  Json::Value row(const char* sql, const Values&... values) {
    Json::Value all = rows(sql, values...);
    return all.empty() ? Json::Value() : all[0];
  }
  // For statements that give no rows. Returns how many rows they changed.
  template <typename... Values>
  int change(const char* sql, const Values&... values) {
    rows(sql, values...);
    return handle ? sqlite3_changes(handle) : 0;
  }

  void begin();
  // Keeps or drops what happened since begin. False when a statement failed: then nothing was kept.
  bool end(bool keep);

 private:
  sqlite3_stmt* prepare(const char* sql);
  Json::Value run(sqlite3_stmt* statement);
  void fail(const char* where);

  template <typename Value>
  void bind(sqlite3_stmt* statement, int place, const Value& value) {
    if constexpr (std::is_integral_v<Value>) {
      sqlite3_bind_int64(statement, place, static_cast<sqlite3_int64>(value));
    } else {
      std::string_view text(value);
      sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    }
  }

  sqlite3* handle = nullptr;
  std::unordered_map<std::string, sqlite3_stmt*> statements;
  bool failed = false;
};
