#include "core/Sqlite.h"

SqlQuery::SqlQuery(sqlite3* database, const std::string& sql) {
  if (database) status_ = sqlite3_prepare_v2(database, sql.c_str(), -1, &statement_, nullptr);
}

SqlQuery& SqlQuery::bind(int place, int64_t value) {
  sqlite3_bind_int64(statement_, place, value);
  return *this;
}

SqlQuery& SqlQuery::bind(int place, const std::string& text) {
  sqlite3_bind_text(statement_, place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
  return *this;
}

SqlQuery& SqlQuery::bindBlob(int place, const std::string& bytes) {
  sqlite3_bind_blob(statement_, place, bytes.data(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT);
  return *this;
}

bool SqlQuery::next() {
  if (!statement_) return false;
  status_ = sqlite3_step(statement_);
  return status_ == SQLITE_ROW;
}

bool SqlQuery::run() {
  while (next()) {
  }
  return reachedEnd();
}

std::string SqlQuery::text(int column) const {
  const unsigned char* text = sqlite3_column_text(statement_, column);
  return text ? reinterpret_cast<const char*>(text) : std::string();
}

std::string SqlQuery::blob(int column) const {
  const void* bytes = sqlite3_column_blob(statement_, column);
  return bytes ? std::string(static_cast<const char*>(bytes), sqlite3_column_bytes(statement_, column))
               : std::string();
}

bool copyDatabase(sqlite3* to, sqlite3* from, int pagesAtOnce) {
  sqlite3_backup* backup = sqlite3_backup_init(to, "main", from, "main");
  if (!backup) return false;
  int step;
  while ((step = sqlite3_backup_step(backup, pagesAtOnce)) == SQLITE_OK) sqlite3_sleep(1);
  // Checked here, since `sqlite3_backup_finish` does not report that a database was locked.
  const bool whole = step == SQLITE_DONE;
  return sqlite3_backup_finish(backup) == SQLITE_OK && whole;
}

sqlite3* openInMemory(const std::string& path, std::string* error) {
  sqlite3 *file = nullptr, *memory = nullptr;
  bool good = sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READONLY, nullptr) == SQLITE_OK;
  if (!good && error) *error = sqlite3_errmsg(file);
  if (good) {
    sqlite3_busy_timeout(file, 1000);  // another thread or program may just be writing it
    good = sqlite3_open(":memory:", &memory) == SQLITE_OK && copyDatabase(memory, file);
    if (!good && error) *error = sqlite3_errmsg(memory);
  }
  sqlite3_close(file);
  if (good) return memory;
  sqlite3_close(memory);
  return nullptr;
}
