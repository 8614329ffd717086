#include "Content.h"

#include <fstream>
#include <sstream>
#include <utility>

#include "Classes/core/Languages.h"
#include "Frame.h"
#include "Request.h"

namespace {

std::vector<std::string> splitCells(const std::string& line) {
  std::vector<std::string> cells;
  std::istringstream rest(line);
  for (std::string cell; std::getline(rest, cell, '\t');) cells.push_back(cell);
  return cells;
}

}  // namespace

void Content::open(const std::filesystem::path& place) {
  directory = place;
  manifest = readJson(file("packages.json"));
  if (!manifest.isObject()) manifest = Json::Value(Json::objectValue);
  std::istringstream lines(file("messages.tsv"));
  std::vector<std::string> languages;
  for (std::string line; std::getline(lines, line);) {
    std::vector<std::string> cells = splitCells(line);
    if (languages.empty()) languages = cells;
    for (size_t i = 1; i < std::min(cells.size(), languages.size()); ++i)
      messages[cells[0]][languages[i]] = cells[i];
  }
  for (const std::string& name : messages.getMemberNames()) {
    for (const Json::Value& words : messages[name]) names.try_emplace(words.asString(), name);
  }
}

std::string Content::message(const std::string& name, int64_t language) const {
  const Json::Value& texts = std::as_const(messages)[name];
  if (!texts.isObject()) return name;
  std::string text = textOf(texts[languageCode(language)]);
  return text.empty() ? textOf(texts["us"]) : text;
}

std::string Content::translated(const std::string& text, int64_t language) const {
  const auto found = names.find(text);
  return found == names.end() ? text : message(found->second, language);
}

std::string Content::file(const std::string& name) const {
  std::filesystem::path path = directory / name;
  if (directory.empty() || !std::filesystem::is_regular_file(path)) return "";
  std::ostringstream bytes;
  bytes << std::ifstream(path, std::ios::binary).rdbuf();
  return bytes.str();
}

std::vector<std::string> Content::paragraphs(const std::string& name, int64_t language) const {
  std::string text = file(name + "_" + languageCode(language) + ".txt");
  if (text.empty()) text = file(name + "_us.txt");
  std::vector<std::string> result;
  for (size_t start = 0; start < text.size();) {
    size_t end = std::min(text.find("\n\n", start), text.size());
    std::string paragraph = text.substr(start, end - start);
    while (!paragraph.empty() && paragraph.back() == '\n') paragraph.pop_back();
    if (!paragraph.empty()) result.push_back(paragraph);
    start = end + 2;
  }
  return result;
}
