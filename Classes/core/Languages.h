// The languages of the game: the game, the desktop application, the local server and the maker of the content
// all read this table. A new one is a row here and its texts in content/languages/CODE.tsv.
#pragma once

#include <iterator>
#include <string_view>

struct Language {
  const char* code;     // ends the names of its text columns: "title_us"
  const char* locale;   // how devices and the translation service call it
  const char* name;     // in English; other languages translate it
  const char* ownName;  // as its speakers call it
  int deviceNumber;     // of the platform layer; -1: none
  int serviceNumber;    // of the translation page
  bool isRightToLeft = false;
};

// Languages count from 1.
inline constexpr Language kLanguages[] = {
    {"kr", "ko", "Korean", "한국어", 8, 3},
    {"us", "en", "English", "English", 0, 2},
    {"cn1", "zh-CN", "Chinese (simplified)", "简体中文", -1, 4},
    {"cn2", "zh-TW", "Chinese (traditional)", "繁體中文", 1, 5},
    {"jp", "ja", "Japanese", "日本語", 9, 44},
    {"fr", "fr", "French", "Français", 2, 6},
    {"it", "it", "Italian", "Italiano", 3, 7},
    {"gr", "de", "German", "Deutsch", 4, 8},
    {"sp", "es", "Spanish", "Español", 5, 9},
    {"rs", "ru", "Russian", "Русский", 7, 10},
    {"hg", "hu", "Hungarian", "Magyar", 10, 11},
    {"pt", "pt", "Portuguese", "Português", 11, 12},
    {"ar", "ar", "Arabic", "العربية", 12, 13, true},
};
inline constexpr int kLanguageCount = std::size(kLanguages);
inline constexpr int kEnglishLanguage = 2;

constexpr bool isLanguage(long number) { return number >= 1 && number <= kLanguageCount; }
constexpr bool isRightToLeft(long number) {
  return isLanguage(number) && kLanguages[number - 1].isRightToLeft;
}
// English for an unknown number.
constexpr const char* languageCode(long number) {
  return kLanguages[(isLanguage(number) ? number : kEnglishLanguage) - 1].code;
}

// By its code or its locale; 0 when there is none.
constexpr int findLanguage(std::string_view name) {
  for (int number = 1; number <= kLanguageCount; ++number) {
    if (name == kLanguages[number - 1].code || name == kLanguages[number - 1].locale) return number;
  }
  return 0;
}
