#include "Texts.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "Classes/core/Plurals.h"

namespace fs = std::filesystem;

namespace {

// "{name} costs %d of %s" gives "%d %s {name}". Marks in braces are sorted, since a translation may have them
// in another order than the English text.
std::string marksOf(const std::string& text) {
  std::string marks;
  std::multiset<std::string> named;
  for (size_t i = 0; i < text.size(); ++i) {
    size_t end = text[i] == '%'   ? text.find_first_not_of("0123456789.-+l", i + 1)
                 : text[i] == '{' ? text.find('}', i)
                                  : std::string::npos;
    if (end == std::string::npos) continue;
    if (text[i] == '{') {
      named.insert(text.substr(i, end + 1 - i));
    } else if (std::isalpha(static_cast<unsigned char>(text[end]))) {
      marks += (marks.empty() ? "%" : " %") + text.substr(end, 1);
    }
    i = end;
  }
  for (const std::string& mark : named) marks += (marks.empty() ? "" : " ") + mark;
  return marks;
}

// Returns the first "[...|...]" that has a wrong number of plural forms or lacks its "]"; empty when there is
// none.
std::string wrongForms(const std::string& text, const Language& language) {
  for (size_t i = text.find('['); i != std::string::npos; i = text.find('[', i + 1)) {
    const size_t end = text.find(']', i);
    const std::string forms = text.substr(i, end == std::string::npos ? end : end - i + 1);
    const size_t count = 1 + std::count(forms.begin(), forms.end(), '|');
    if (forms.back() != ']' || (count > 1 && count != pluralForms(language.plural))) return forms;
  }
  return "";
}

// False for texts like "%d / %d" and "-", which need no translation.
bool hasWords(const std::string& text) {
  for (size_t i = 0; i < text.size(); ++i) {
    if (std::isalpha(static_cast<unsigned char>(text[i]))) return true;
    if (text[i] == '%') i = text.find_first_not_of("0123456789.-+l", i + 1);
    if (i < text.size() && text[i] == '{') i = text.find('}', i);
    if (i == std::string::npos) return false;
  }
  return false;
}

bool hasFile(const Language& language) { return &language != &kLanguages[kEnglishLanguage - 1]; }

}  // namespace

std::string placeOf(const std::string& source, const TsvTable::Row& row, const std::string& column) {
  return source + "." + column.substr(0, column.rfind('_')) + "." + row.cells[0];
}

std::vector<EnglishText> readEnglishTexts(const Schema& schema) {
  std::vector<EnglishText> texts;
  for (const auto& [name, columns] : schema.texts) {
    const TsvTable& source = schema.sources.at(name);
    for (const TsvTable::Row& row : source.rows) {
      for (const std::string& column : columns) {
        const std::string& text = source.cell(row, column);
        if (!text.empty()) texts.push_back({text, placeOf(name, row, column)});
      }
    }
  }
  return texts;
}

bool Translations::read(const fs::path& content) {
  for (const Language& language : kLanguages) {
    TsvTable table;
    if (!hasFile(language)) continue;
    if (!readTsv(content / "languages" / (std::string(language.code) + ".tsv"), table)) return false;
    Rows& rows = languages_[language.code];
    for (const TsvTable::Row& row : table.rows) {
      Key key{table.cell(row, "english"), table.cell(row, "where")};
      auto [other, isNew] = rows.insert({key, {table.cell(row, "text"), table.where(row)}});
      if (isNew) continue;
      std::fprintf(stderr, "%s: stands in %s already\n", table.where(row).c_str(),
                   other->second.place.c_str());
      return false;
    }
  }
  return true;
}

const Translations::Rows& Translations::rowsOf(const Language& language) const {
  static const Rows none;
  auto rows = languages_.find(language.code);
  return rows == languages_.end() ? none : rows->second;
}

// Prefers the translation for the narrowest place: first "missionT.name.1005", then "missionT.name", then
// "missionT", and last "", which stands for all places.
const Translations::Rows::value_type* Translations::find(const EnglishText& english,
                                                         const Language& language) const {
  const Rows& rows = rowsOf(language);
  for (std::string where = english.where;;) {
    auto row = rows.find({english.text, where});
    if (row != rows.end() && !row->second.text.empty()) return &*row;
    if (where.empty()) return nullptr;
    size_t dot = where.rfind('.');
    where.resize(dot == std::string::npos ? 0 : dot);
  }
}

const std::string& Translations::translate(const EnglishText& english, const Language& language) const {
  const Rows::value_type* row = find(english, language);
  return row ? row->second.text : english.text;
}

std::vector<EnglishText> Translations::missing(const std::vector<EnglishText>& texts,
                                               const Language& language) const {
  std::vector<EnglishText> missing;
  std::set<std::string> seen;
  for (const EnglishText& text : texts) {
    if (!hasFile(language) || !hasWords(text.text) || find(text, language)) continue;
    if (seen.insert(text.text).second) missing.push_back(text);
  }
  return missing;
}

std::vector<std::string> Translations::leftovers(const std::vector<EnglishText>& texts,
                                                 const Language& language) const {
  std::set<const Rows::value_type*> used;
  for (const EnglishText& text : texts) used.insert(find(text, language));
  std::vector<std::string> lines;
  for (const Rows::value_type& row : rowsOf(language)) {
    if (used.count(&row) || row.second.text.empty()) continue;
    const auto& [english, where] = row.first;
    lines.push_back(row.second.place + ": no text is \"" + english + "\" " +
                    (where.empty() ? "" : "in " + where + " ") + "any more");
  }
  return lines;
}

std::vector<std::string> Translations::wrongMarks(const Language& language) const {
  std::vector<std::string> lines;
  for (const auto& [key, row] : rowsOf(language)) {
    const std::string wanted = marksOf(key.first), own = marksOf(row.text);
    if (const std::string forms = wrongForms(row.text, language); !forms.empty())
      lines.push_back(row.place + ": " + forms + " should have " +
                      std::to_string(pluralForms(language.plural)) + " forms");
    if (wanted == own || row.text.empty()) continue;
    lines.push_back(row.place + ": \"" + row.text + "\" has " + (own.empty() ? "no marks" : own) +
                    ", the English " + (wanted.empty() ? "none" : wanted));
  }
  return lines;
}
