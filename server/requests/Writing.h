// Names, as players see them. All texts are well-formed UTF-8.
#pragma once

#include <string>

#include "Classes/core/PlainText.h"

// Whether a name has only visible characters, of scripts that go together, and single blanks.
bool isNickname(const std::string& name);
// The same for names that look the same, as "Anna" and "ANNA", also with a Greek "A": to compare, not to
// show.
std::string looksOf(const std::string& name);
// Whether a name sounds like one of the people who run the game.
bool soundsOfficial(const std::string& name);
