// Reads the texts on the screen back into English, so that a script in English plays in every language.
#pragma once

#include <istream>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "Classes/core/Languages.h"

class Dictionary {
 public:
  // `table` is the language's file in content/languages.
  void read(std::istream& table, const Language& language);
  const Language& language() const { return *language_; }
  // The English texts that a text on the screen may stand for. Empty when the game plays in English.
  const std::vector<std::string>& inEnglish(const std::string& shown);
  // Whether a text on the screen contains English words that the table translates. Only the first call for a
  // text can return true.
  bool isForgotten(const std::string& shown);

 private:
  // A text of the table, cut where the game fills in values: "%d of %s" has the words "", " of " and "", and
  // the gaps "ds".
  struct Pattern {
    std::vector<std::string> words{1};
    std::string gaps;
    explicit Pattern(const std::string& text);
    bool hasLetters() const;
    std::optional<std::vector<std::string>> read(const std::string& text) const;
  };
  struct Row {
    Pattern english, translation;
  };
  std::vector<std::string> translate(const std::string& shown) const;
  std::string readValue(const std::string& value) const;
  const Row* findBeginning(const std::string& text, Pattern Row::*side) const;
  std::string withEnglishNumbers(std::string text) const;
  bool findForgotten(const std::string& shown) const;

  std::vector<Row> rows_;
  const Language* language_ = &languageOf(kEnglishLanguage);
  std::unordered_map<std::string, std::vector<std::string>> known_;
  std::unordered_set<std::string> checked_;
};
