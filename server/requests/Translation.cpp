#include "Translation.h"

#include <algorithm>

#include "Classes/core/Languages.h"

namespace {

int64_t languageOf(const std::string& code) {
  if (code == "zh-CN") return 3;
  if (code == "zh-TW") return 4;
  const auto* found = std::find_if(std::begin(kLanguages), std::end(kLanguages),
                                   [&](const Language& language) { return language.locale == code; });
  return found == std::end(kLanguages) ? kEnglishLanguage : found - kLanguages + 1;
}

// The service writes texts as they would stand on a web page.
std::string escaped(const std::string& text) {
  std::string page;
  for (char c : text) {
    page += c == '&'    ? "&amp;"
            : c == '<'  ? "&lt;"
            : c == '>'  ? "&gt;"
            : c == '"'  ? "&quot;"
            : c == '\'' ? "&#39;"
                        : std::string(1, c);
  }
  return page;
}

}  // namespace

Json::Value translation(const Content& content, const std::string& text, const std::string& target) {
  Json::Value words, answer;
  words["translatedText"] = escaped(content.translated(text, languageOf(target)));
  answer["data"]["translations"].append(words);
  return answer;
}
