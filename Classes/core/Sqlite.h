// SQLite for C++: statements that close themselves, values that are bound, databases copied to
// memory.
#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <string>

#include "engine/base/Value.h"

// One statement. Steps through rows with `while (query.next())`; columns count from 0.
class SqlQuery {
 public:
  SqlQuery(sqlite3* database, const std::string& sql);
  ~SqlQuery() { sqlite3_finalize(statement_); }
  SqlQuery(const SqlQuery&) = delete;
  SqlQuery& operator=(const SqlQuery&) = delete;
  explicit operator bool() const { return statement_ != nullptr; }

  SqlQuery& bind(int place, int64_t value);  // places count from 1
  SqlQuery& bind(int place, const std::string& text);
  SqlQuery& bindBlob(int place, const std::string& bytes);

  bool next();                                                // true while there is a row
  bool run();                                                 // to the end; false when it failed
  bool reachedEnd() const { return status_ == SQLITE_DONE; }  // after the last `next`: not cut off by damage
  int integer(int column) const { return Value::toInteger(number(column)); }
  int64_t number(int column) const { return Value::toNumber(sqlite3_column_int64(statement_, column)); }
  double real(int column) const { return sqlite3_column_double(statement_, column); }
  std::string text(int column) const;  // empty for no value
  std::string blob(int column) const;

 private:
  sqlite3_stmt* statement_ = nullptr;
  int status_ = SQLITE_OK;
};

// A whole copy of a database file in memory; null, with the reason, when it cannot be read.
sqlite3* openInMemory(const std::string& path, std::string* error = nullptr);
// Copies all pages of one open database into another, in one step or in many: in between other threads can
// use the source.
bool copyDatabase(sqlite3* to, sqlite3* from, int pagesAtOnce = -1);
