// An SQLite file. Values go in by name (":user_id" takes the member "user_id"), and rows come out as JSON
// objects named after their columns, so that a list can go into an answer as it stands.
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

  // Opens or makes the server's own file.
  bool open(const std::filesystem::path& file);
  // Why that did not go well, for people to read.
  const std::string& getTrouble() const { return trouble; }
  // Puts the content's "datadb" and "rulesdb" beside it, so that one statement can join what a player owns
  // with what the game says about it. Nothing can write to them.
  bool attachContent(const std::filesystem::path& directory);
  void close();

  // An array of objects, one for each row.
  Json::Value rows(const char* sql, const Json::Value& values = Json::Value());
  // The first row, or null. Keep it in a const value: reading a member that is missing would add it
  // otherwise.
  Json::Value row(const char* sql, const Json::Value& values = Json::Value());
  // Whether there is any row.
  bool has(const char* sql, const Json::Value& values = Json::Value());
  // How many rows the statement changed.
  int change(const char* sql, const Json::Value& values = Json::Value());
  // The key of the row inserted last.
  int64_t lastKey() const;
  // How many rows all statements have changed so far.
  int changes() const;

  void begin();
  // Keeps or drops what happened since begin. False when a statement failed: then nothing was kept.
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
