// How languages write: which fonts have their signs, and where their lines may end.
#pragma once

#include <pango/pango.h>

#include <string>
#include <string_view>

// Kinds of texts that need different fonts, since the same Chinese sign looks different in each of them.
enum Script : char { Korean, Japanese, Chinese, Taiwanese };
inline constexpr Script kScripts[] = {Korean, Japanese, Chinese, Taiwanese};

// The game's language ("ja", "zh-TW").
void setTextLocale(std::string_view locale);
bool readsFromRight();  // whether the game's language is read from the right

// What scriptOf returns for texts without kana or Korean syllables. Depends on the game's language.
Script getCommonScript();
Script scriptOf(const std::string& text);
// A font family, followed by the families that have the signs it lacks.
std::string withFallbacks(const std::string& family, Script script);

bool isRightToLeft(const std::string& text);  // whether the text has Arabic letters

// Sets where lines may end. The layout must already have its text, font and width.
void setLineBreaks(PangoLayout* layout);
