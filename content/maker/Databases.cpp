#include "Databases.h"

#include <sqlite3.h>

#include <charconv>
#include <cstdio>
#include <functional>
#include <map>
#include <memory>

#include "Classes/core/Languages.h"
#include "Marks.h"
#include "Schema.h"
#include "Texts.h"

namespace fs = std::filesystem;

namespace {

// "build/content" + ".server/rulesdb" lies outside the package, since the game must not have the servers'
// rules.
const std::map<std::string, const char*> databaseFiles = {
    {"datadb", "/download/files/dataDb/datadb"},
    {"languagedb", "/download/files/languageDb/languagedb"},
    {"GameCenterDb", "/GameCenterDb"},
    {"rulesdb", ".server/rulesdb"},
};

const char* const photoDatabase =
    "CREATE TABLE photoT (user_id TEXT PRIMARY KEY NOT NULL, photo_img BLOB, photo_date TEXT,"
    " isload INTEGER NOT NULL DEFAULT 0, used_date TEXT NOT NULL DEFAULT (datetime('now')))";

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

struct Speech {
  const Translations& translations;
  const Marks& marks;
};

bool readCell(const Table& table, const TsvTable& source, const TsvTable::Row& row, const Column& column,
              const Speech& speech, std::string& text) {
  text = source.cell(row, column.language ? column.english : column.name);
  if (!column.text) return true;
  Language language = column.language ? *column.language : kLanguages[kEnglishLanguage - 1];
  if (column.language)
    text = speech.translations.translate({text, placeOf(table.source, row, column.english)}, language);
  else
    language.thousands = "";  // all languages show this text, and separate thousands differently
  return speech.marks.fill(text, table.source, row, language);
}

bool bindCell(sqlite3_stmt* statement, int index, const Column& column, const std::string& text) {
  if (column.text)
    return sqlite3_bind_text(statement, index, text.c_str(), -1, SQLITE_TRANSIENT) == SQLITE_OK;
  int64_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  return sqlite3_bind_int64(statement, index, number) == SQLITE_OK;
}

bool fillTable(sqlite3* database, const Table& table, const TsvTable& source, const Speech& speech) {
  if (sqlite3_exec(database, createStatement(table).c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) {
    return complain(table.name, sqlite3_errmsg(database));
  }
  sqlite3_stmt* made = nullptr;
  sqlite3_prepare_v2(database, insertStatement(table).c_str(), -1, &made, nullptr);
  Statement statement(made);
  for (const TsvTable::Row& row : source.rows) {
    for (size_t i = 0; i < table.columns.size(); i++) {
      const Column& column = table.columns[i];
      std::string text;
      if (!readCell(table, source, row, column, speech, text)) return false;
      if (text.empty()) text = column.fallback.empty() && !column.text ? "0" : column.fallback;
      if (!bindCell(statement.get(), static_cast<int>(i) + 1, column, text)) {
        return complain(source.where(row), column.name + " is no number: " + text);
      }
    }
    const int result = sqlite3_step(statement.get());
    if (result == SQLITE_CONSTRAINT) return complain(source.where(row), "an earlier row has the same number");
    if (result != SQLITE_DONE) return complain(source.where(row), sqlite3_errmsg(database));
    sqlite3_reset(statement.get());
  }
  return true;
}

// Writes a new file first, so that a failure leaves the old database as it was.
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

void reportMissing(const std::vector<EnglishText>& texts, const Translations& translations) {
  for (const Language& language : kLanguages) {
    const size_t count = translations.missing(texts, language).size();
    if (count > 0)
      std::printf("%s: %zu texts lack a translation; --missing %s lists them\n", language.name, count,
                  language.code);
  }
}

// The names of all languages in each language, for the page that translates a player's text.
TsvTable translationNames(const Schema& schema, const Translations& translations) {
  const TsvTable& services = schema.sources.at("translationLanguages");
  TsvTable names{"", {"no", "language_type", "language_code", "language", "sort"}, {}};
  for (int player = 1; player <= kLanguageCount; ++player) {
    for (size_t i = 0; i < services.rows.size(); ++i) {
      const TsvTable::Row& service = services.rows[i];
      const EnglishText name{services.cell(service, "name_us"),
                             placeOf("translationLanguages", service, "name_us")};
      names.rows.push_back({0,
                            {std::to_string(player * 100 + i), std::to_string(player), service.cells[0],
                             translations.translate(name, kLanguages[player - 1]), std::to_string(i)}});
    }
  }
  return names;
}

}  // namespace

bool makeDatabases(const MakerPaths& paths) {
  Schema schema;
  Translations translations;
  if (!readSchema(paths.source, schema) || !translations.read(paths.source)) return false;
  for (const Table& table : schema.tables) {
    if (!databaseFiles.count(table.database))
      return complain("schema.tsv", "no database " + table.database + " for " + table.name);
  }
  schema.sources["transLanguage"] = translationNames(schema, translations);
  const Marks marks(schema, translations);
  const Speech speech{translations, marks};
  for (const auto& [name, file] : databaseFiles) {
    bool written = writeDatabase(paths.out.string() + file, [&](sqlite3* database) {
      for (const Table& table : schema.tables) {
        if (table.database == name && !fillTable(database, table, schema.sources[table.source], speech))
          return false;
      }
      return true;
    });
    if (!written) return false;
  }
  reportMissing(readEnglishTexts(schema), translations);
  return writeDatabase(paths.out / "client_db/photodb", [](sqlite3* database) {
    return sqlite3_exec(database, photoDatabase, nullptr, nullptr, nullptr) == SQLITE_OK;
  });
}
