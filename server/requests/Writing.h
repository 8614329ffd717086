// Checks and compares nicknames. Call these functions only with valid UTF-8.
#pragma once

#include <string>

#include "Classes/core/PlainText.h"

// Whether a name has no line breaks, no needless blanks, and no unusual mix of alphabets, such as Latin
// with Cyrillic.
bool isNickname(const std::string& name);
// Returns the same text for names that look alike, as "Anna" and "ANNA".
std::string looksOf(const std::string& name);
// Whether a name could be taken for that of somebody who runs the game.
bool soundsOfficial(const std::string& name);
