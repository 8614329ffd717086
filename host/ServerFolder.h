// No server sees what was played on another: the program's own has the data directory itself, and every other
// address a folder in its "elsewhere". Both functions tell on the terminal what the player should know.
#pragma once

#include <string>

// Where the game keeps its files for a server; an empty address is the program's own server. Directories end
// in a slash.
std::string findServerFolder(const std::string& data, const std::string& address);

// What a key signs opens accounts at the key's server, whoever shows it there. So each key signs only for the
// folder in "elsewhere" that it first came with.
bool isKeyOf(const std::string& folder, const std::string& storeKey);
