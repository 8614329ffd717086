// No server sees what was played on another: the program's own has the data directory itself, and every other
// address a folder in its "elsewhere".
#pragma once

#include <string>

// Where the game keeps its files for a server; an empty address is the program's own server. Directories and
// addresses end in a slash.
std::string findServerFolder(const std::string& data, const std::string& address);

// Until the program ends no other one can hold the same folder: they would write over each other's settings.
bool holdFolder(const std::string& folder);
