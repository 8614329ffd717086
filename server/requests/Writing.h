// What players write, as others may see it. All texts are well-formed UTF-8.
#pragma once

#include <string>

#include "Classes/core/PlainText.h"

// Only signs that people write today and that are seen, each for itself, with single blanks in between.
bool isNickname(const std::string& name);
// The same for names that look the same: "Anna" with a Greek "A", "Bill" with a capital "I" for an "l".
// Accents and dots are hardly seen on a phone, so they make no other name either.
std::string looksOf(const std::string& name);
// The same for looks in small and capital letters, where an "l" passes for an "I": "OLlVE" for "Olive".
std::string caseless(const std::string& looks);
std::string inSmallLetters(const std::string& text);
// "annika" as names are written: "Annika".
std::string withCapitals(const std::string& name);
// Like somebody who looks after the game, as "Admin" and "A.d.m.i.n", but not "Badminton".
bool soundsOfficial(const std::string& name);
