// Each server has a folder of its own for the game's files: the program's own server the data directory
// itself, every other one a folder in "elsewhere", named after its address.
#pragma once

#include <string>

// An empty address means the program's own server. Directories and addresses end in a slash.
std::string findServerFolder(const std::string& data, const std::string& address);

// Keeps other programs out of the folder until this one ends, since they would overwrite each other's
// settings. False when another program holds it.
bool holdFolder(const std::string& folder);
