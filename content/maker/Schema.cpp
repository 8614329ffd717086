#include "Schema.h"

#include <cstdio>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

namespace {

// Adds the column that a word in schema.tsv describes: "no!" is the key, "name:text" a text, "cost=5" has a
// default, "name_*" stands for one text column for each language.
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
  column.english = stem + languageCode(kEnglishLanguage);
  for (const Language& language : kLanguages) {
    column.name = stem + language.code;
    column.language = &language;
    columns.push_back(column);
  }
}

// Adds the tables that have no file: the languages and the units of time.
void addLanguages(Schema& schema) {
  TsvTable& languages = schema.sources["languages"];
  TsvTable& services = schema.sources["translationLanguages"];
  languages.columns = {"no", "text", "language"};
  schema.sources["transLanguage"].columns = {"no", "language_type", "language_code", "language", "sort"};
  services.columns = {"no", "code", "name_us"};
  services.rows.push_back({0, {"1", "", "Automatic"}});
  for (int no = 1; no <= kLanguageCount; ++no) {
    const Language& language = kLanguages[no - 1];
    languages.rows.push_back({no, {std::to_string(no), language.code, language.ownName}});
    services.rows.push_back({no, {std::to_string(language.serviceNumber), language.locale, language.name}});
  }
  schema.texts.push_back({"translationLanguages", {"name_us"}});
  schema.sources["timeUnits"] = {
      "", {"seconds", "name_us"}, {{0, {"3600", "%d h"}}, {0, {"60", "%d min"}}, {0, {"1", "%d s"}}}};
  schema.texts.push_back({"timeUnits", {"name_us"}});
}

// Returns false and reports on stderr when a file has a column that nothing uses, since its name may be
// misspelt. Columns whose names begin with "~" are only for the maker, and are not checked.
bool allColumnsUsed(const Schema& schema) {
  std::map<std::string, std::set<std::string>> used;
  for (const Table& table : schema.tables) {
    for (const Column& column : table.columns) used[table.source].insert(column.name);
  }
  for (const TextSource& texts : schema.texts) {
    used[texts.source].insert(texts.columns.begin(), texts.columns.end());
  }
  for (const auto& [name, source] : schema.sources) {
    for (const std::string& column : source.columns) {
      if (source.file.empty() || column.starts_with('~') || used[name].count(column)) continue;
      std::fprintf(stderr, "%s: no table has a column %s\n", source.file.c_str(), column.c_str());
      return false;
    }
  }
  return true;
}

}  // namespace

bool readSchema(const fs::path& content, Schema& schema) {
  TsvTable lines;
  if (!readTsv(content / "data/schema.tsv", lines)) return false;
  addLanguages(schema);
  for (const TsvTable::Row& row : lines.rows) {
    Table table{lines.cell(row, "database"), lines.cell(row, "table"), lines.cell(row, "source"), {}};
    std::istringstream words(lines.cell(row, "columns"));
    for (std::string word; words >> word;) addColumns(word, table.columns);
    TextSource texts{table.source, {}};
    for (const Column& column : table.columns) {
      if (column.name == column.english) texts.columns.push_back(column.name);
    }
    if (!texts.columns.empty()) schema.texts.push_back(std::move(texts));
    if (!schema.sources.count(table.source) &&
        !readTsv(content / "data" / (table.source + ".tsv"), schema.sources[table.source]))
      return false;
    schema.tables.push_back(std::move(table));
  }
  schema.texts.push_back({"messages", {"text_us"}});
  schema.texts.push_back({"regions", {"name_us"}});
  return readTsv(content / "pictures/regions.tsv", schema.sources["regions"]) &&
         readTsv(content / "server/messages.tsv", schema.sources["messages"]) && allColumnsUsed(schema);
}
