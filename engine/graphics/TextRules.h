// How languages write: which fonts have their signs, and where their lines may end.
#pragma once

#include <pango/pango.h>

#include <string>
#include <string_view>

// Chinese signs look different in each country. Japanese and Korean texts get the look of their own country,
// other texts that of the game's language.
enum Script : char { Korean, Japanese, Chinese, Taiwanese };
inline constexpr Script kScripts[] = {Korean, Japanese, Chinese, Taiwanese};

// The game's language ("ja", "zh-TW").
void setTextLocale(std::string_view locale);
bool readsFromRight();  // whether the game's language is read from the right

Script getCommonScript();
Script scriptOf(const std::string& text);
// A font family, followed by the families that have the signs it lacks.
std::string withFallbacks(const std::string& family, Script script);

// A text with Arabic words reads from the right, also when it begins with a name or a number.
bool isRightToLeft(const std::string& text);

// Sets where lines may end: no hyphens are added, and Korean and Japanese lines end between words if
// possible. The layout must already have its text, font and width.
void setLineBreaks(PangoLayout* layout);
