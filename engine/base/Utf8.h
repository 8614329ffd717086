// Reading, counting and cutting UTF-8 texts by characters (code points). Stray bytes count as part of the
// character before them.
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

// The first `count` characters.
inline std::string prefix(const std::string& text, size_t count) {
  size_t at = 0;
  for (; at < text.size(); ++at) {
    if (startsCharacter(text[at]) && count-- == 0) break;
  }
  return text.substr(0, at);
}

// Takes the last character off and returns it.
inline std::string popBack(std::string& text) {
  size_t at = text.size();
  while (at > 0 && !startsCharacter(text[--at])) {
  }
  std::string last = text.substr(at);
  text.resize(at);
  return last;
}

// Calls with the number of each character; broken ones are skipped.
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

}  // namespace Utf8
