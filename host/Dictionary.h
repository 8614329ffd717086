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
  // The language's table of content/languages; English has none and needs none.
  void read(std::istream& table, const Language& language);
  const Language& language() const { return *language_; }
  // What a shown text may say in English: the table can have several answers.
  const std::vector<std::string>& inEnglish(const std::string& shown);
  // Whether a text shows English words for which the table has a translation, also in what was filled in.
  // True only once for each text.
  bool isForgotten(const std::string& shown);

 private:
  // A text of the table, parted where something is filled in: "%d of %s" is {"", " of ", ""} with "ds"
  // between.
  struct Pattern {
    std::vector<std::string> words{1};
    std::string gaps;
    explicit Pattern(const std::string& text);
    bool hasLetters() const;
    // What was filled in; nothing when the text is another one.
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
