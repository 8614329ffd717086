// How languages write: which fonts have their signs, and where their lines may end.
#pragma once

#include <pango/pango.h>

#include <string>
#include <string_view>

// Chinese signs look different in each country. The text's own script decides, else the game's language.
enum Script : char { Korean, Japanese, Chinese, Taiwanese };
inline constexpr Script kScripts[] = {Korean, Japanese, Chinese, Taiwanese};

// The game's language ("ja", "zh-TW").
void setTextLocale(std::string_view locale);
bool readsFromRight();  // whether that language does

Script getCommonScript();
Script scriptOf(const std::string& text);
// A font family, followed by those that have the signs it lacks.
std::string withFallbacks(const std::string& family, Script script);

// A text with Arabic words reads from the right, also when it begins with a name or a number.
bool isRightToLeft(const std::string& text);

// For a layout that has its text, font and width: lines never end in hyphens of their own, and Korean and
// Japanese ones end between words.
void setLineBreaks(PangoLayout* layout);
