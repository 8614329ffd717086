// What a player owns, told twice: as the game shows it, and as the server has written it down.
#pragma once

#include <map>
#include <string>

using Books = std::map<std::string, std::string>;

Books shownBooks();                                     // by the game that runs
Books writtenBooks(const std::string& serverDatabase);  // of its player
// The lines that differ, as "gold: 10 shown, 12 written".
std::string compareBooks(const Books& shown, const Books& written);
