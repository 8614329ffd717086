// SQLite statements that close themselves, and databases copied to memory.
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

  SqlQuery& bind(int place, int64_t value);  // place 1 is the statement's first parameter
  SqlQuery& bind(int place, const std::string& text);
  SqlQuery& bindBlob(int place, const std::string& bytes);

  bool next();                                                // true while there is a row
  bool run();                                                 // runs to the end; false when it failed
  bool reachedEnd() const { return status_ == SQLITE_DONE; }  // false when an error ended the rows early
  int integer(int column) const { return Value::toInteger(number(column)); }
  int64_t number(int column) const { return Value::toNumber(sqlite3_column_int64(statement_, column)); }
  double real(int column) const { return sqlite3_column_double(statement_, column); }
  std::string text(int column) const;
  std::string blob(int column) const;

 private:
  sqlite3_stmt* statement_ = nullptr;
  int status_ = SQLITE_OK;
};

// Copies a database file to memory; null if the file cannot be read. The caller closes the copy.
sqlite3* openInMemory(const std::string& path, std::string* error = nullptr);
// Copies one open database into another, `pagesAtOnce` pages in each step; -1 copies all in one step.
bool copyDatabase(sqlite3* to, sqlite3* from, int pagesAtOnce = -1);
