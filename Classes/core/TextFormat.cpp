#include "core/TextFormat.h"

#include <cstring>

#include "core/MyUtil.h"

namespace {
constexpr size_t kMostFlags = 6;  // widths beyond this are no layout but a broken text
}

bool TextArg::write(const std::string& flags, char conversion, std::string& out) const {
  std::string format = "%" + flags;
  if (const auto* text = std::get_if<std::string>(&value_)) {
    if (conversion != 's') return false;
    out += flags.empty() ? *text : fmtStr((format + "s").c_str(), text->c_str());
    return true;
  }
  if (const auto* number = std::get_if<long long>(&value_)) {
    if (!std::strchr("diu", conversion)) return false;
    out += fmtStr((format + "lld").c_str(), *number);
    return true;
  }
  if (conversion != 'f') return false;
  out += fmtStr((format + "f").c_str(), std::get<double>(value_));
  return true;
}

std::string fillText(const std::string& text, std::initializer_list<TextArg> values) {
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
    if (end == std::string::npos || end - i - 1 > kMostFlags || value == values.end()) return text;
    std::string flags = text.substr(i + 1, end - i - 1);
    while (end < text.size() && text[end] == 'l') ++end;
    if (end == text.size() || !value->write(flags, text[end], out)) return text;
    ++value;
    i = end;
  }
  return value == values.end() ? out : text;
}
