// The game's texts. The English texts stand in the tables of content/; every other language has one file,
// content/languages/CODE.tsv, with each English text and its translation.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "Classes/core/Languages.h"
#include "Schema.h"

struct EnglishText {
  std::string text;
  // The table, the column without "_us", and the row's first cell, as in "missionT.name.1005".
  std::string where;
};

class Translations {
 public:
  // Returns false and reports on stderr when a line is wrong.
  bool read(const std::filesystem::path& content);

  // Returns the English text when there is no translation.
  const std::string& translate(const EnglishText& english, const Language& language) const;

  // The texts that still need a translation into the language, each listed once.
  std::vector<EnglishText> missing(const std::vector<EnglishText>& texts, const Language& language) const;
  // A message about each translation that the game no longer uses.
  std::vector<std::string> leftovers(const std::vector<EnglishText>& texts, const Language& language) const;
  // A message about each translation whose marks (such as "%d") differ from those of the English text, or
  // that has a wrong number of plural forms.
  std::vector<std::string> wrongMarks(const Language& language) const;

 private:
  struct Row {
    std::string text, place;  // place: file and line
  };
  // The English text, and the table, column or cell that the translation is for; "" for all places.
  using Key = std::pair<std::string, std::string>;
  using Rows = std::map<Key, Row>;

  const Rows& rowsOf(const Language& language) const;
  const Rows::value_type* find(const EnglishText& english, const Language& language) const;
  std::map<std::string, Rows> languages_;
};

std::vector<EnglishText> readEnglishTexts(const Schema& schema);

// The place of a cell, as in EnglishText::where.
std::string placeOf(const std::string& source, const TsvTable::Row& row, const std::string& column);
