// Helpers for texts that players write.
#pragma once

#include "engine/base/Utf8.h"

// The first `most` characters of the text, with blanks instead of line breaks.
inline std::string oneParagraph(const std::string& text, size_t most) {
  std::string paragraph = Utf8::prefix(text, most);
  for (char& c : paragraph) {
    if (static_cast<unsigned char>(c) < ' ') c = ' ';
  }
  return paragraph;
}

inline bool isBlank(const std::string& text) {
  constexpr char32_t kWideBlank = 0x3000;
  bool isBlank = true;
  Utf8::forEach(text, [&](char32_t sign) { isBlank = isBlank && (sign <= ' ' || sign == kWideBlank); });
  return isBlank;
}
