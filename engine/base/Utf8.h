// Reading, counting and cutting UTF-8 texts by characters (code points), not by bytes.
#pragma once

#include <cstddef>
#include <string>

namespace Utf8 {

inline bool startsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

inline size_t length(const std::string& text) {
  size_t count = 0;
  for (char byte : text) count += startsCharacter(byte);
  return count;
}

inline std::string prefix(const std::string& text, size_t count) {
  size_t at = 0;
  for (; at < text.size(); ++at) {
    if (startsCharacter(text[at]) && count-- == 0) break;
  }
  return text.substr(0, at);
}

inline std::string popBack(std::string& text) {
  size_t at = text.size();
  while (at > 0 && !startsCharacter(text[--at])) {
  }
  std::string last = text.substr(at);
  text.resize(at);
  return last;
}

// Calls `fn` with the code point of each character.
template <class Fn>
void forEach(const std::string& text, Fn fn) {
  for (size_t i = 0; i < text.size();) {
    auto lead = static_cast<unsigned char>(text[i++]);
    int more = lead >= 0xf0 ? 3 : lead >= 0xe0 ? 2 : lead >= 0xc0 ? 1 : 0;
    char32_t sign = more ? lead & (0x3f >> more) : lead;
    for (; more > 0 && i < text.size() && !startsCharacter(text[i]); --more)
      sign = sign << 6 | (text[i++] & 0x3f);
    if (more == 0) fn(sign);
  }
}

inline void append(std::string& text, char32_t sign) {
  const int more = sign < 0x80 ? 0 : sign < 0x800 ? 1 : sign < 0x10000 ? 2 : 3;
  constexpr unsigned char kLead[] = {0, 0xC0, 0xE0, 0xF0};
  text += static_cast<char>(kLead[more] | sign >> (6 * more));
  for (int part = more; part-- > 0;) text += static_cast<char>(0x80 | (sign >> (6 * part) & 0x3F));
}

inline std::u16string toUtf16(const std::string& text) {
  std::u16string units;
  forEach(text, [&](char32_t sign) {
    if (sign < 0x10000) {
      units += static_cast<char16_t>(sign);
    } else {
      units += static_cast<char16_t>(0xD7C0 + (sign >> 10));
      units += static_cast<char16_t>(0xDC00 + (sign & 0x3FF));
    }
  });
  return units;
}

inline std::string fromUtf16(const std::u16string& units) {
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t sign = units[i];
    const bool high = (sign & 0xFC00) == 0xD800;
    if (high && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00) {
      sign = 0x10000 + ((sign & 0x3FF) << 10) + (units[++i] & 0x3FF);
    } else if ((sign & 0xF800) == 0xD800) {
      sign = 0xFFFD;
    }
    append(text, sign);
  }
  return text;
}

}  // namespace Utf8
