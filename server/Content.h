// The files that the content maker wrote for servers: data packages, texts and pictures.
#pragma once

#include <json/value.h>

#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

#include "Database.h"

class Content {
 public:
  void open(const std::filesystem::path& directory);

  // The data packages "1" to "4", each with "file", "version" and "size".
  const Json::Value& packages() const { return manifest; }
  // The paragraphs of a text file "NAME_LANGUAGE.txt", in English when the language has none.
  std::vector<std::string> paragraphs(const std::string& name, int64_t language) const;
  // A text of "messages.tsv", in English when the language has none. Returns `name` for an unknown name.
  std::string message(const std::string& name, int64_t language) const;
  // Translates a text that "messages.tsv" has in any language. Returns a text from elsewhere unchanged.
  std::string translated(const std::string& text, int64_t language) const;
  // The bytes of a file; empty when it does not exist.
  std::string file(const std::string& name) const;

 private:
  std::filesystem::path directory;
  Json::Value manifest{Json::objectValue};
  Json::Value messages{Json::objectValue};             // [name][language code]
  std::unordered_map<std::string, std::string> names;  // from a text to its name in `messages`
};
