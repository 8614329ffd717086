#include "Databases.h"

#include <sqlite3.h>

#include <charconv>
#include <cstdio>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <sstream>

#include "Classes/core/Languages.h"
#include "Tsv.h"

namespace fs = std::filesystem;

namespace {

// Names behind the package's own folder. What only the servers may know lies beside the package.
const std::map<std::string, const char*> databaseFiles = {
    {"datadb", "/download/files/dataDb/datadb"},
    {"languagedb", "/download/files/languageDb/languagedb"},
    {"GameCenterDb", "/GameCenterDb"},
    {"rulesdb", ".server/rulesdb"},
};

const char* const photoDatabase =
    "CREATE TABLE photoT (user_id TEXT PRIMARY KEY NOT NULL, photo_img BLOB, photo_date TEXT,"
    " isload INTEGER NOT NULL DEFAULT 0, used_date TEXT NOT NULL DEFAULT (datetime('now')))";

struct Column {
  std::string name, fallback;
  bool key = false, text = false;
};

struct Table {
  std::string database, name, source;
  std::vector<Column> columns;
};

struct CloseDatabase {
  void operator()(sqlite3* database) const { sqlite3_close(database); }
};
struct FinishStatement {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Database = std::unique_ptr<sqlite3, CloseDatabase>;
using Statement = std::unique_ptr<sqlite3_stmt, FinishStatement>;

bool complain(const std::string& where, const std::string& what) {
  std::fprintf(stderr, "%s: %s\n", where.c_str(), what.c_str());
  return false;
}

// "no!" is the key, "name:text" a text, "cost=5" has a default, "name_*" is one text column for each
// language.
void addColumns(const std::string& word, std::vector<Column>& columns) {
  Column column;
  size_t equals = word.find('=');
  if (equals != std::string::npos) column.fallback = word.substr(equals + 1);
  column.name = word.substr(0, std::min(equals, word.find_first_of("!:")));
  column.key = word.find('!') != std::string::npos;
  column.text = word.find(":text") != std::string::npos;
  if (!column.name.ends_with("_*")) {
    columns.push_back(column);
    return;
  }
  column.text = true;
  std::string stem = column.name.substr(0, column.name.size() - 1);
  for (const Language& language : kLanguages) {
    column.name = stem + language.code;
    columns.push_back(column);
  }
}

bool readSchema(const fs::path& folder, std::vector<Table>& tables) {
  TsvTable schema;
  if (!readTsv(folder / "schema.tsv", schema)) return false;
  for (const TsvTable::Row& row : schema.rows) {
    Table table{schema.cell(row, "database"), schema.cell(row, "table"), schema.cell(row, "source"), {}};
    if (!databaseFiles.count(table.database)) return complain(schema.where(row), "no such database");
    std::istringstream words(schema.cell(row, "columns"));
    for (std::string word; words >> word;) addColumns(word, table.columns);
    tables.push_back(std::move(table));
  }
  return true;
}

std::string quoted(const std::string& name) { return "\"" + name + "\""; }

std::string createStatement(const Table& table) {
  std::string sql = "CREATE TABLE " + quoted(table.name) + " (";
  for (const Column& column : table.columns) {
    if (&column != &table.columns.front()) sql += ", ";
    sql += quoted(column.name) + (column.text ? " TEXT NOT NULL" : " INTEGER NOT NULL");
    if (column.key) sql += " PRIMARY KEY";
  }
  return sql + ")";
}

std::string insertStatement(const Table& table) {
  std::string sql = "INSERT INTO " + quoted(table.name) + " VALUES (?";
  for (size_t i = 1; i < table.columns.size(); i++) sql += ",?";
  return sql + ")";
}

// A language without a text of its own shows the English one.
std::string cellFor(const TsvTable& source, const TsvTable::Row& row, const std::string& column) {
  const std::string& own = source.cell(row, column);
  size_t end = column.rfind('_');
  if (!own.empty() || end == std::string::npos) return own;
  for (const Language& language : kLanguages) {
    if (column.substr(end + 1) == language.code) return source.cell(row, column.substr(0, end) + "_us");
  }
  return own;
}

bool bindCell(sqlite3_stmt* statement, int index, const Column& column, const std::string& text) {
  if (column.text)
    return sqlite3_bind_text(statement, index, text.c_str(), -1, SQLITE_TRANSIENT) == SQLITE_OK;
  int64_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  return sqlite3_bind_int64(statement, index, number) == SQLITE_OK;
}

bool fillTable(sqlite3* database, const Table& table, const TsvTable& source) {
  if (sqlite3_exec(database, createStatement(table).c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) {
    return complain(table.name, sqlite3_errmsg(database));
  }
  sqlite3_stmt* made = nullptr;
  sqlite3_prepare_v2(database, insertStatement(table).c_str(), -1, &made, nullptr);
  Statement statement(made);
  for (const TsvTable::Row& row : source.rows) {
    for (size_t i = 0; i < table.columns.size(); i++) {
      const Column& column = table.columns[i];
      std::string text = cellFor(source, row, column.name);
      if (text.empty()) text = column.fallback.empty() && !column.text ? "0" : column.fallback;
      if (!bindCell(statement.get(), static_cast<int>(i) + 1, column, text)) {
        return complain(source.where(row), column.name + " is no number: " + text);
      }
    }
    if (sqlite3_step(statement.get()) != SQLITE_DONE)
      return complain(source.where(row), sqlite3_errmsg(database));
    sqlite3_reset(statement.get());
  }
  return true;
}

// Written beside the old file and put in its place when it is whole.
bool writeDatabase(const fs::path& path, const std::function<bool(sqlite3*)>& fill) {
  fs::path fresh = path.string() + ".new";
  fs::create_directories(path.parent_path());
  fs::remove(fresh);
  sqlite3* opened = nullptr;
  bool open = sqlite3_open(fresh.c_str(), &opened) == SQLITE_OK;
  Database database(opened);
  if (!open) return complain(fresh, "cannot be written");
  sqlite3_exec(opened, "PRAGMA journal_mode=OFF; BEGIN", nullptr, nullptr, nullptr);
  if (!fill(opened)) return false;
  if (sqlite3_exec(opened, "COMMIT", nullptr, nullptr, nullptr) != SQLITE_OK) {
    return complain(fresh, sqlite3_errmsg(opened));
  }
  database.reset();
  fs::rename(fresh, path);
  return true;
}

// A misspelt column would silently leave its default everywhere.
bool allColumnsUsed(const std::vector<Table>& tables, const std::map<std::string, TsvTable>& sources) {
  for (const auto& [name, source] : sources) {
    std::set<std::string> used;
    for (const Table& table : tables) {
      if (table.source != name) continue;
      for (const Column& column : table.columns) used.insert(column.name);
    }
    for (const std::string& column : source.columns) {
      if (!column.starts_with('~') && !used.count(column))
        return complain(source.file, "nobody reads " + column);
    }
  }
  return true;
}

}  // namespace

bool makeDatabases(const MakerPaths& paths) {
  fs::path folder = paths.source / "data";
  std::vector<Table> tables;
  if (!readSchema(folder, tables)) return false;
  std::map<std::string, TsvTable> sources;
  for (const Table& table : tables) {
    if (!sources.count(table.source) && !readTsv(folder / (table.source + ".tsv"), sources[table.source]))
      return false;
  }
  if (!allColumnsUsed(tables, sources)) return false;
  for (const auto& [name, file] : databaseFiles) {
    bool written = writeDatabase(paths.out.string() + file, [&](sqlite3* database) {
      for (const Table& table : tables) {
        if (table.database == name && !fillTable(database, table, sources[table.source])) return false;
      }
      return true;
    });
    if (!written) return false;
  }
  return writeDatabase(paths.out / "client_db/photodb", [](sqlite3* database) {
    return sqlite3_exec(database, photoDatabase, nullptr, nullptr, nullptr) == SQLITE_OK;
  });
}
