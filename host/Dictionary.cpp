#include "host/Dictionary.h"

#include <algorithm>
#include <optional>

namespace {

using Texts = std::vector<std::string>;

// All forms of a text that contains a choice such as "[coupon|coupons]".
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

bool isNumber(const std::string& value) {
  return !value.empty() && value.find_first_not_of("0123456789.,- \u00A0") == std::string::npos;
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

Dictionary::Pattern::Pattern(const std::string& text) {
  for (size_t i = 0; i < text.size(); ++i) {
    const std::string next = text.substr(i, 2);
    if (next == "\\n" || next == "%%") {
      words.back() += next == "%%" ? '%' : '\n';
      ++i;
    } else if (text[i] == '%' || text[i] == '{') {
      i = std::min(text.find_first_of(text[i] == '%' ? "dsf" : "}", i), text.size() - 1);
      gaps += text[i];
      words.emplace_back();
    } else {
      words.back() += text[i];
    }
  }
}

bool Dictionary::Pattern::hasLetters() const {
  return std::any_of(words.begin(), words.end(), [](const std::string& part) {
    return std::any_of(part.begin(), part.end(), [](unsigned char c) { return isalpha(c) || c >= 0x80; });
  });
}

std::optional<Texts> Dictionary::Pattern::read(const std::string& text) const {
  if (!text.starts_with(words.front())) return std::nullopt;
  Texts values;
  size_t at = words.front().size();
  for (size_t i = 1; i < words.size(); ++i) {
    const bool last = i + 1 == words.size();
    if (last && (text.size() < at + words[i].size() || !text.ends_with(words[i]))) return std::nullopt;
    const size_t next = last ? text.size() - words[i].size() : text.find(words[i], at);
    if (next == std::string::npos) return std::nullopt;
    values.push_back(text.substr(at, next - at));
    if (gaps[i - 1] == 'd' && !isNumber(values.back())) return std::nullopt;
    at = next + words[i].size();
  }
  return at == text.size() ? std::optional(values) : std::nullopt;
}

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
        const Row row{Pattern(english), Pattern(translation)};
        if (row.english.hasLetters() && row.translation.hasLetters()) rows_.push_back(row);
      }
    }
  }
}

const Texts& Dictionary::inEnglish(const std::string& shown) {
  const auto [known, isNew] = known_.try_emplace(shown);
  if (!isNew || rows_.empty()) return known->second;
  known->second = translate(shown);
  known->second.push_back(readValue(shown));
  return known->second;
}

Texts Dictionary::translate(const std::string& shown) const {
  Texts ways;
  for (const Row& row : rows_) {
    const std::optional<Texts> values = row.translation.read(shown);
    if (!values) continue;
    std::string english = row.english.words[0];
    for (size_t i = 1; i < row.english.words.size(); ++i)
      english += (i <= values->size() ? readValue((*values)[i - 1]) : "") + row.english.words[i];
    ways.push_back(english);
  }
  return ways;
}

// Returns the English for a text on the screen, or for a value that the game has filled into such a text. On
// the screen a value may follow a text of the table, as in "Koche Gerichte (0/12)".
std::string Dictionary::readValue(const std::string& value) const {
  const auto readParts = [&](const std::string& gap, size_t at) {
    return readValue(value.substr(0, at)) + gap + readValue(value.substr(at + gap.size()));
  };
  if (const size_t at = value.find("  "); at != std::string::npos) return readParts("  ", at);
  const Texts ways = translate(value);
  if (!ways.empty()) return ways[0];
  if (const Row* row = findBeginning(value, &Row::translation))
    return row->english.words[0] + readValue(value.substr(row->translation.words[0].size()));
  if (const size_t at = value.find('\n'); at != std::string::npos) return readParts("\n", at);
  return withEnglishNumbers(value);
}

// Finds the row with the longest text that `text` begins with.
const Dictionary::Row* Dictionary::findBeginning(const std::string& text, Pattern Row::*side) const {
  // Whether this place is inside a word. A number behind a Chinese word, for example, is a word of its own.
  const auto isCutAt = [&text](size_t at) {
    const auto before = static_cast<unsigned char>(text[at - 1]),
               after = static_cast<unsigned char>(text[at]);
    return before >= 0x80 ? after >= 0x80 || isalpha(after)
                          : isalnum(before) && (after >= 0x80 || isalnum(after));
  };
  const Row* longest = nullptr;
  for (const Row& row : rows_) {
    const std::string& words = (row.*side).words[0];
    if (!row.english.gaps.empty() || !row.translation.gaps.empty() || !text.starts_with(words)) continue;
    if (!isCutAt(words.size()) && (!longest || words.size() > (longest->*side).words[0].size()))
      longest = &row;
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
  // In the number fonts a capital letter stands for a picture, and "^" for a small gap. Arabic texts have the
  // picture at the end: "1^C" for "C^1".
  const size_t sign = text.size() - 2;
  const bool isTurned = language_->isRightToLeft && text.size() > 2 && text[sign] == '^' &&
                        (text.back() == '*' || isupper(static_cast<unsigned char>(text.back())));
  return isTurned ? text.substr(sign + 1) + "^" + text.substr(0, sign) : text;
}

bool Dictionary::isForgotten(const std::string& shown) {
  return checked_.insert(shown).second && findForgotten(shown);
}

bool Dictionary::findForgotten(const std::string& shown) const {
  auto anyForgotten = [this](const Texts& texts) {
    return std::any_of(texts.begin(), texts.end(),
                       [this](const std::string& text) { return findForgotten(text); });
  };
  // Rows without gaps for values are tried first, since "Time left" also fits the row "%s left".
  for (const bool hasGaps : {false, true}) {
    bool isKnown = false;
    for (const Row& row : rows_) {
      if (row.english.gaps.empty() == hasGaps) continue;
      const std::optional<Texts> values = row.translation.read(shown);
      if (values && !anyForgotten(*values)) return false;
      isKnown = isKnown || values || row.english.read(shown);
    }
    if (isKnown) return true;
  }
  const Texts lines = linesOf(shown);
  if (lines.size() > 1) return anyForgotten(lines);
  return findBeginning(shown, &Row::english) && !findBeginning(shown, &Row::translation);
}
