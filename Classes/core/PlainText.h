// What players write, as others see it. The servers use it too.
#pragma once

#include "engine/base/Utf8.h"

// The first characters of the text. Line breaks become blanks: a text of many lines would fill the screens of
// others.
inline std::string oneParagraph(const std::string& text, size_t most) {
  std::string paragraph = Utf8::prefix(text, most);
  for (char& c : paragraph) {
    if (c >= 0 && c < ' ') c = ' ';
  }
  return paragraph;
}

// Whether the text has nothing but blanks, also those of Asian keyboards.
inline bool isBlank(const std::string& text) {
  constexpr char32_t kWideBlank = 0x3000;
  bool isBlank = true;
  Utf8::forEach(text, [&](char32_t sign) { isBlank = isBlank && (sign <= ' ' || sign == kWideBlank); });
  return isBlank;
}
