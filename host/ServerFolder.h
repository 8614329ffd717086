// No server sees what was played on another: the program's own has the data directory itself, and every other
// address a folder in its "elsewhere". The first two functions tell on the terminal what the player should
// know.
#pragma once

#include <string>

// Where the game keeps its files for a server; an empty address is the program's own server. Directories end
// in a slash.
std::string findServerFolder(const std::string& data, const std::string& address);

// What a key signs opens accounts at the key's server, whoever shows it there. So each key signs only for the
// folder in "elsewhere" where the first game with it has begun.
bool isKeyOf(const std::string& folder, const std::string& storeKey);

// Until the program ends no other one can hold the same folder: they would write over each other's settings.
bool holdFolder(const std::string& folder);
