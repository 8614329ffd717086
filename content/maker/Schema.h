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
  // For a text in all languages: "name_kr" holds the translation of the source's column "name_us", which is
  // `english`.
  std::string english;
  const Language* language = nullptr;
};

struct Table {
  std::string database, name, source;
  std::vector<Column> columns;
};

// The columns of a source with English texts that are to be translated.
struct TextSource {
  std::string source;
  std::vector<std::string> columns;
};

struct Schema {
  std::vector<Table> tables;
  std::map<std::string, TsvTable> sources;
  std::vector<TextSource> texts;
};

// Says on stderr what is wrong in which line. `content` is the folder content/ of the repository.
bool readSchema(const std::filesystem::path& content, Schema& schema);
