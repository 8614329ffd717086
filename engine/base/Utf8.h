// Counting and cutting UTF-8 texts by characters (code points). Stray bytes count as part of the character
// before them.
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

}  // namespace Utf8
