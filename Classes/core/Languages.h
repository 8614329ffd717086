// The languages of the game: the game, the desktop application, the local server and the maker of the content
// all read this table. A new one also needs its name in content/data/languagetextT.tsv and languageType.tsv.
#pragma once

#include <iterator>
#include <string_view>

struct Language {
  const char* code;    // ends the names of its text columns: "title_us"
  const char* locale;  // how a device calls it; empty: no device does
  int deviceNumber;    // of the platform layer; -1: none
  bool isRightToLeft = false;
};

// Languages count from 1.
inline constexpr Language kLanguages[] = {
    {"kr", "ko", 8},  {"us", "en", 0},  {"cn1", "", -1},        {"cn2", "zh", 1}, {"jp", "ja", 9},
    {"fr", "fr", 2},  {"it", "it", 3},  {"gr", "de", 4},        {"sp", "es", 5},  {"rs", "ru", 7},
    {"hg", "hu", 10}, {"pt", "pt", 11}, {"ar", "ar", 12, true},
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
