// Names, as players see them. All texts are well-formed UTF-8.
#pragma once

#include <string>

#include "Classes/core/PlainText.h"

// Signs that are seen, of scripts that are written together, with single blanks in between.
bool isNickname(const std::string& name);
// The same for names that look the same, as "Anna" and "ANNA", also with a Greek "A": to compare, not to
// show.
std::string looksOf(const std::string& name);
// Like somebody who looks after the game.
bool soundsOfficial(const std::string& name);
