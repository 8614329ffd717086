#include "core/PlainText.h"

#include <glib.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <utility>

#include "engine/base/Utf8.h"

namespace {

// Letters and marks for the machine only; other signs of this kind have a type of their own.
bool isEmpty(char32_t sign) {
  constexpr std::pair<char32_t, char32_t> kEmpty[] = {
      {0x34f, 0x34f},     {0x115f, 0x1160},   {0x17b4, 0x17b5},  {0x180b, 0x180f},
      {0x2800, 0x2800},   {0x3164, 0x3164},   {0xfe00, 0xfe0f},  {0xffa0, 0xffa0},
      {0x16fe4, 0x16fe4}, {0x1d159, 0x1d159}, {0xe0100, 0xe01ef}};
  return std::ranges::any_of(
      kEmpty, [sign](const auto& range) { return sign >= range.first && sign <= range.second; });
}

bool isControl(char32_t sign) {
  const GUnicodeType type = g_unichar_type(sign);
  return type == G_UNICODE_CONTROL || type == G_UNICODE_LINE_SEPARATOR ||
         type == G_UNICODE_PARAGRAPH_SEPARATOR;
}

bool isSeen(char32_t sign) {
  const bool isMachines = isControl(sign) || isEmpty(sign) || g_unichar_type(sign) == G_UNICODE_FORMAT;
  return !isMachines && !g_unichar_isspace(sign);
}

bool turnsLine(char32_t sign) {
  return (sign >= 0x202a && sign <= 0x202e) || (sign >= 0x2066 && sign <= 0x2069);
}

// The next letter stands below the one before, as in Khmer.
bool putsNextBelow(char32_t sign) {
  return u_getIntPropertyValue(static_cast<UChar32>(sign), UCHAR_INDIC_SYLLABIC_CATEGORY) ==
         U_INSC_INVISIBLE_STACKER;
}

}  // namespace

bool isPiled(char32_t sign) {
  const GUnicodeType type = g_unichar_type(sign);
  return type == G_UNICODE_NON_SPACING_MARK || type == G_UNICODE_ENCLOSING_MARK;
}

std::string oneParagraph(const std::string& text, size_t most) {
  std::string paragraph;
  constexpr int kMostMarks = 4;  // some scripts need them
  int marks = 0;
  bool isBelow = false;
  Utf8::forEach(Utf8::prefix(text, most), [&](char32_t sign) {
    // Signs without a look don't begin a new letter.
    if (isPiled(sign)) {
      ++marks;
    } else if (!isBelow && (isSeen(sign) || g_unichar_isspace(sign))) {
      marks = 0;
    }
    if (marks > kMostMarks || turnsLine(sign)) return;
    isBelow = putsNextBelow(sign);
    Utf8::append(paragraph, isControl(sign) ? U' ' : sign);
  });
  return paragraph;
}

bool isBlank(const std::string& text) {
  bool isBlank = true;
  Utf8::forEach(text, [&](char32_t sign) { isBlank = isBlank && !isSeen(sign); });
  return isBlank;
}
