// The game's languages. A new one needs a row here and its texts in content/languages/CODE.tsv.
#pragma once

#include <iterator>
#include <string_view>

// The rule for a noun's form after a number. The comments list the numbers of each form.
enum class Plural {
  One,      // one form for all numbers
  English,  // 1; others
  French,   // 0 and 1; others
  Russian,  // 1, 21, 31 ...; 2 to 4, 22 to 24 ...; others
  Arabic,   // 0; 1; 2; 3 to 10, 103 to 110 ...; 11 to 99, 111 to 199 ...; others
};

inline constexpr const char* kBlank = "\u00A0";  // a space at which no line ends

struct Language {
  const char* code;     // ends the names of text columns, such as "title_us"
  const char* locale;   // the name that devices and the translation service use
  const char* name;     // in English
  const char* ownName;  // in the language itself
  int deviceNumber;     // the platform layer's number for the language
  int serviceNumber;    // the number that the translation page uses
  Plural plural;
  const char* timeUnits[4];  // for days, hours, minutes and seconds, as in "2d 03h"
  const char* timeGap;       // between two units of time
  const char* level;         // "Lv" in "Lv 5"; a word that begins with a dot follows the number: "5. szint"
  const char* thousands;     // the comma in "1,234,567"
  bool isRightToLeft = false;
};

// The first row is language 1.
// clang-format off
inline constexpr Language kLanguages[] = {
    {"kr", "ko", "Korean", "한국어", 8, 3, Plural::One, {"일", "시간", "분", "초"}, kBlank, "Lv", ","},
    {"us", "en", "English", "English", 0, 2, Plural::English, {"d", "h", "m", "s"}, kBlank, "Lv", ","},
    {"cn1", "zh-CN", "Chinese (simplified)", "简体中文", 101, 4, Plural::One, {"天", "小时", "分", "秒"}, "", "等级", ","},
    {"cn2", "zh-TW", "Chinese (traditional)", "繁體中文", 1, 5, Plural::One, {"天", "小時", "分", "秒"}, "", "等級", ","},
    {"jp", "ja", "Japanese", "日本語", 9, 44, Plural::One, {"日", "時間", "分", "秒"}, "", "Lv", ","},
    {"fr", "fr", "French", "Français", 2, 6, Plural::French, {"j", "h", "m", "s"}, kBlank, "Nv", kBlank},
    {"it", "it", "Italian", "Italiano", 3, 7, Plural::English, {"g", "h", "m", "s"}, kBlank, "Lv", "."},
    {"gr", "de", "German", "Deutsch", 4, 8, Plural::English, {"T", "h", "m", "s"}, kBlank, "Lv", "."},
    {"sp", "es", "Spanish", "Español", 5, 9, Plural::English, {"d", "h", "m", "s"}, kBlank, "Nv", "."},
    {"rs", "ru", "Russian", "Русский", 7, 10, Plural::Russian, {"д", "ч", "м", "с"}, kBlank, "Ур", kBlank},
    {"hg", "hu", "Hungarian", "Magyar", 10, 11, Plural::One, {"n", "ó", "p", "mp"}, kBlank, ". szint", kBlank},
    {"pt", "pt", "Portuguese", "Português", 11, 12, Plural::English, {"d", "h", "m", "s"}, kBlank, "Nv", "."},
    {"ar", "ar", "Arabic", "العربية", 12, 13, Plural::Arabic, {"ي", "س", "د", "ث"}, kBlank, "مستوى", ",", true},
};
// clang-format on
inline constexpr int kLanguageCount = std::size(kLanguages);
inline constexpr int kEnglishLanguage = 2;

constexpr bool isLanguage(long number) { return number >= 1 && number <= kLanguageCount; }
constexpr bool isRightToLeft(long number) {
  return isLanguage(number) && kLanguages[number - 1].isRightToLeft;
}
// English for an unknown number.
constexpr const Language& languageOf(long number) {
  return kLanguages[(isLanguage(number) ? number : kEnglishLanguage) - 1];
}
constexpr const char* languageCode(long number) { return languageOf(number).code; }

// The character that the number fonts draw as the whole word for "level".
constexpr char16_t levelSign(long number) {
  return static_cast<char16_t>(isLanguage(number) && number != kEnglishLanguage ? 0xE000 + number : 'N');
}

// Finds a language by its code or its locale; 0 when there is none.
constexpr int findLanguage(std::string_view name) {
  for (int number = 1; number <= kLanguageCount; ++number) {
    if (name == kLanguages[number - 1].code || name == kLanguages[number - 1].locale) return number;
  }
  return 0;
}
