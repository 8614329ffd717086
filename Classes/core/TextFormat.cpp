#include "core/TextFormat.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/Plurals.h"

namespace {
constexpr int kMany = 100;

// If the game's language is written from left to right, marks a Hebrew or Arabic name as a separate text.
// Without the marks, numbers and signs beside the name would be shown on the wrong side.
std::string apart(const std::string& text) {
  const bool readsOn = isRightToLeft(LanguageUtil::Instance().getCurrentLanguageType()) ||
                       text.find_first_of("\xd6\xd7\xd8\xd9\xda\xdb") == text.npos;
  return readsOn ? text : "\u2068" + text + "\u2069";
}
}  // namespace

// For "%02d", `flags` is "02" and `conversion` is 'd'.
bool TextArg::write(const std::string& flags, char conversion, std::string& out) const {
  std::string format = "%" + flags;
  if (const auto* text = std::get_if<std::string>(&value_)) {
    if (conversion != 's') return false;
    out += flags.empty() ? apart(*text) : fmtStr((format + "s").c_str(), text->c_str());
    return true;
  }
  if (const auto* number = std::get_if<long long>(&value_)) {
    if (!std::strchr("diu", conversion)) return false;
    out += flags.empty() ? MyUtil::commify(*number) : fmtStr((format + "lld").c_str(), *number);
    return true;
  }
  if (conversion != 'f') return false;
  out += fmtStr((format + "f").c_str(), std::get<double>(value_));
  return true;
}

std::optional<long long> TextArg::number() const {
  if (const auto* number = std::get_if<long long>(&value_)) return *number;
  const auto* text = std::get_if<std::string>(&value_);
  if (!text || text->empty()) return std::nullopt;
  std::string digits = *text;
  MyUtil::replaceString(digits, languageOf(LanguageUtil::Instance().getCurrentLanguageType()).thousands, "");
  long long number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  if (error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
  return number;
}

namespace {

// Chooses the forms of "[coupon|coupons]" before the values are filled in, since a value may have brackets.
std::string withForms(const std::string& text, std::initializer_list<TextArg> values) {
  if (text.find('[') == std::string::npos) return text;
  std::vector<TextValue> places;
  auto value = values.begin();
  for (size_t i = text.find('%'); i < text.size() && value != values.end(); i = text.find('%', i + 1)) {
    if (text.compare(i, 2, "%%") == 0) {
      ++i;
    } else {
      places.push_back({i, (value++)->number()});
    }
  }
  const bool isCounted = std::any_of(places.begin(), places.end(), [](auto& place) { return place.number; });
  if (!isCounted && !places.empty()) places.front().number = kMany;  // a value such as "??" takes the plural
  const int language = LanguageUtil::Instance().getCurrentLanguageType();
  return chooseForms(text, places, languageOf(language).plural);
}

}  // namespace

std::string fillText(const std::string& format, std::initializer_list<TextArg> values) {
  const std::string text = withForms(format, values);
  std::string out;
  auto value = values.begin();
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      out += text[i];
      continue;
    }
    if (i + 1 < text.size() && text[i + 1] == '%') {
      out += '%';
      ++i;
      continue;
    }
    size_t end = text.find_first_not_of("0123456789.+- ", i + 1);
    if (end == std::string::npos || value == values.end()) return text;
    std::string flags = text.substr(i + 1, end - i - 1);
    while (end < text.size() && text[end] == 'l') ++end;
    if (end == text.size() || !value->write(flags, text[end], out)) return text;
    ++value;
    i = end;
  }
  return value == values.end() ? out : text;
}
