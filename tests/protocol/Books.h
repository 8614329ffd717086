// Lists of what the player owns: as the game shows it, and as the server has stored it.
#pragma once

#include <map>
#include <string>

using Books = std::map<std::string, std::string>;

Books shownBooks();
Books writtenBooks(const std::string& serverDatabase);
// Returns a line for each difference, such as "gold: 10 shown, 12 written".
std::string compareBooks(const Books& shown, const Books& written);
