// The tables that the databases are made of: content/data/schema.tsv and the files it names.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "Classes/core/Languages.h"
#include "Tsv.h"

struct Column {
  std::string name, fallback;
  bool key = false, text = false;
  // For a translated column such as "name_kr": the source's column with the English text, "name_us".
  std::string english;
  const Language* language = nullptr;
};

struct Table {
  std::string database, name, source;
  std::vector<Column> columns;
};

// The columns of `source` that hold English texts to translate.
struct TextSource {
  std::string source;
  std::vector<std::string> columns;
};

struct Schema {
  std::vector<Table> tables;
  std::map<std::string, TsvTable> sources;
  std::vector<TextSource> texts;
};

// Returns false and reports on stderr when a line is wrong.
bool readSchema(const std::filesystem::path& content, Schema& schema);
