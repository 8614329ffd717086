#include "host/Dictionary.h"

#include <algorithm>
#include <optional>

namespace {

using Texts = std::vector<std::string>;

// Every way to write a text that has "[coupon|coupons]" in it.
Texts waysToWrite(const std::string& text) {
  const size_t open = text.find('['), bar = text.find('|', open), close = text.find(']', open);
  if (bar == std::string::npos || close == std::string::npos || bar > close) return {text};
  Texts ways;
  const Texts rests = waysToWrite(text.substr(close + 1));
  for (size_t from = open + 1; from <= close;) {
    const size_t to = std::min(text.find('|', from), close);
    for (const std::string& rest : rests)
      ways.push_back(text.substr(0, open) + text.substr(from, to - from) + rest);
    from = to + 1;
  }
  return ways;
}

// Parted at "%d", "%02d", "{cost foodNo1}" and the like.
Texts partsOf(const std::string& text) {
  Texts parts(1);
  for (size_t i = 0; i < text.size(); ++i) {
    const std::string next = text.substr(i, 2);
    if (next == "\\n" || next == "%%") {
      parts.back() += next == "%%" ? '%' : '\n';
      ++i;
    } else if (text[i] == '%' || text[i] == '{') {
      i = std::min(text.find_first_of(text[i] == '%' ? "dsf" : "}", i), text.size());
      parts.emplace_back();
    } else {
      parts.back() += text[i];
    }
  }
  return parts;
}

bool hasLetters(const Texts& parts) {
  return std::any_of(parts.begin(), parts.end(), [](const std::string& part) {
    return std::any_of(part.begin(), part.end(), [](unsigned char c) { return isalpha(c) || c >= 0x80; });
  });
}

// What was filled in between the parts; nothing when the text is another one.
std::optional<Texts> valuesOf(const std::string& text, const Texts& parts) {
  if (!text.starts_with(parts.front())) return std::nullopt;
  Texts values;
  size_t at = parts.front().size();
  for (size_t i = 1; i < parts.size(); ++i) {
    const bool last = i + 1 == parts.size();
    if (last && (text.size() < at + parts[i].size() || !text.ends_with(parts[i]))) return std::nullopt;
    const size_t next = last ? text.size() - parts[i].size() : text.find(parts[i], at);
    if (next == std::string::npos) return std::nullopt;
    values.push_back(text.substr(at, next - at));
    at = next + parts[i].size();
  }
  return at == text.size() ? std::optional(values) : std::nullopt;
}

Texts linesOf(const std::string& text) {
  Texts lines(1);
  for (char c : text) {
    if (c == '\n') {
      lines.emplace_back();
    } else {
      lines.back() += c;
    }
  }
  return lines;
}

}  // namespace

void Dictionary::read(std::istream& table, const Language& language) {
  language_ = &language;
  std::string line;
  std::getline(table, line);  // the names of the columns
  while (std::getline(table, line)) {
    const size_t tab = line.find('\t');
    if (line.empty() || line[0] == '#' || tab == std::string::npos) continue;
    const std::string text = line.substr(tab + 1, line.find('\t', tab + 1) - tab - 1);
    for (const std::string& english : waysToWrite(line.substr(0, tab))) {
      for (const std::string& translation : waysToWrite(text)) {
        const Row row{partsOf(english), partsOf(translation)};
        if (hasLetters(row.english) && hasLetters(row.translation)) rows_.push_back(row);
      }
    }
  }
}

const Texts& Dictionary::inEnglish(const std::string& shown) {
  const auto [known, isNew] = known_.try_emplace(shown);
  if (!isNew || rows_.empty()) return known->second;
  known->second = translate(shown);
  if (!known->second.empty()) return known->second;
  std::string lines;
  for (const std::string& line : linesOf(shown)) lines += (lines.empty() ? "" : "\n") + readValue(line);
  return known->second = {lines};
}

Texts Dictionary::translate(const std::string& shown) const {
  Texts ways;
  for (const Row& row : rows_) {
    const std::optional<Texts> values = valuesOf(shown, row.translation);
    if (!values) continue;
    std::string english = row.english[0];
    for (size_t i = 1; i < row.english.size(); ++i)
      english += (i <= values->size() ? readValue((*values)[i - 1]) : "") + row.english[i];
    ways.push_back(english);
  }
  return ways;
}

// A name, a number such as "1.200", or a text that goes on with something of its own, as "Cook dishes
// (0/12)".
std::string Dictionary::readValue(const std::string& value) const {
  const Texts ways = translate(value);
  if (!ways.empty()) return ways[0];
  if (const Row* row = findBeginning(value, &Row::translation))
    return row->english[0] + readValue(value.substr(row->translation[0].size()));
  return withEnglishNumbers(value);
}

// The longest text without gaps that goes on with a sign or a space.
const Dictionary::Row* Dictionary::findBeginning(const std::string& text, Pieces Row::*side) const {
  const Row* longest = nullptr;
  for (const Row& row : rows_) {
    const std::string& words = (row.*side)[0];
    if (row.english.size() > 1 || row.translation.size() > 1 || !text.starts_with(words)) continue;
    const auto next = static_cast<unsigned char>(text.c_str()[words.size()]);
    const bool ends = next < 0x80 && !isalnum(next);
    if (ends && (!longest || words.size() > (longest->*side)[0].size())) longest = &row;
  }
  return longest;
}

std::string Dictionary::withEnglishNumbers(std::string text) const {
  const std::string thousands = language_->thousands;
  auto isDigit = [&text](size_t at) {
    return at < text.size() && isdigit(static_cast<unsigned char>(text[at]));
  };
  for (size_t at = 1; (at = text.find(thousands, at)) != std::string::npos; ++at) {
    const size_t end = at + thousands.size();
    if (isDigit(at - 1) && isDigit(end) && isDigit(end + 1) && isDigit(end + 2))
      text.replace(at, thousands.size(), ",");
  }
  return text;
}

bool Dictionary::isForgotten(const std::string& shown) {
  return checked_.insert(shown).second && findForgotten(shown);
}

bool Dictionary::findForgotten(const std::string& shown) const {
  auto anyForgotten = [this](const Texts& texts) {
    return std::any_of(texts.begin(), texts.end(),
                       [this](const std::string& text) { return findForgotten(text); });
  };
  bool isTranslated = false, isEnglish = false;
  for (const Row& row : rows_) {
    if (const std::optional<Texts> values = valuesOf(shown, row.translation)) {
      if (!anyForgotten(*values)) return false;
      isTranslated = true;
    }
    isEnglish = isEnglish || valuesOf(shown, row.english);
  }
  if (isTranslated || isEnglish) return true;
  const Texts lines = linesOf(shown);
  if (lines.size() > 1) return anyForgotten(lines);
  return findBeginning(shown, &Row::english) && !findBeginning(shown, &Row::translation);
}
