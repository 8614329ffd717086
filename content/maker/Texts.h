// The game's texts. English stands in the tables of content/data and content/server; every other language has
// one file, content/languages/CODE.tsv, with each English text and its translation.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "Classes/core/Languages.h"
#include "Schema.h"

struct EnglishText {
  std::string text;
  std::string where;  // "missionT.name.1005": file, column without its language, first cell of the row
};

class Translations {
 public:
  // Returns false and reports on stderr when a line is wrong.
  bool read(const std::filesystem::path& content);

  // Returns the English text when the language has none.
  const std::string& translate(const EnglishText& english, const Language& language) const;

  // The texts without a translation, in the order of `texts` and without repetitions.
  std::vector<EnglishText> missing(const std::vector<EnglishText>& texts, const Language& language) const;
  // Lists the rows that no text of the game uses any more, one on each line.
  std::vector<std::string> leftovers(const std::vector<EnglishText>& texts, const Language& language) const;
  // Lists the rows whose marks differ from the English ones, one on each line.
  std::vector<std::string> wrongMarks(const Language& language) const;

 private:
  struct Row {
    std::string text, place;  // place: file and line
  };
  using Key = std::pair<std::string, std::string>;  // the English text, and its place or "" for all places
  using Rows = std::map<Key, Row>;

  const Rows& rowsOf(const Language& language) const;
  const Rows::value_type* find(const EnglishText& english, const Language& language) const;
  std::map<std::string, Rows> languages_;
};

// All texts, in the order of the tables.
std::vector<EnglishText> readEnglishTexts(const Schema& schema);

// The place of a cell, as in EnglishText::where.
std::string placeOf(const std::string& source, const TsvTable::Row& row, const std::string& column);
