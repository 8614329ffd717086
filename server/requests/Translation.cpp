#include "Translation.h"

#include "Classes/core/Languages.h"

namespace {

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
  const int language = findLanguage(target);
  words["translatedText"] = escaped(content.translated(text, language ? language : kEnglishLanguage));
  answer["data"]["translations"].append(words);
  return answer;
}
