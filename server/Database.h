// An SQLite database. In a statement, ":user_id" stands for the member "user_id" of `values`. Each row comes
// back as a JSON object, whose members are named after the columns.
#pragma once

#include <json/value.h>
#include <sqlite3.h>

#include <filesystem>
#include <string>
#include <unordered_map>

class Database {
 public:
  Database() = default;
  ~Database() { close(); }
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  // Creates the file when it is missing.
  bool open(const std::filesystem::path& file);
  // Why open() failed, for people to read.
  const std::string& getTrouble() const { return trouble; }
  // Attaches the content's databases, read-only, so that statements can also use the design data.
  bool attachContent(const std::filesystem::path& directory);
  void close();

  Json::Value rows(const char* sql, const Json::Value& values = Json::Value());
  // The first row, or null.
  Json::Value row(const char* sql, const Json::Value& values = Json::Value());
  bool has(const char* sql, const Json::Value& values = Json::Value());
  // How many rows the statement changed.
  int change(const char* sql, const Json::Value& values = Json::Value());
  // The row id of the row that was inserted last.
  int64_t lastKey() const;
  // How many rows all statements together have changed since open().
  int changes() const;

  void begin();
  // Commits or rolls back the changes since begin(). False when a statement failed: nothing is kept then.
  bool end(bool keep);

 private:
  Json::Value read(const char* sql, const Json::Value& values, unsigned most);
  sqlite3_stmt* prepare(const char* sql);
  void bind(sqlite3_stmt* statement, const Json::Value& values);
  void fail(const char* where);

  std::string trouble;
  sqlite3* handle = nullptr;
  std::unordered_map<std::string, sqlite3_stmt*> statements;
  bool failed = false;
};
