// Finds and locks the folder in which the game keeps its files for one server. For the program's own server
// this is the data directory, or "elsewhere/own" in it if that exists; for others, "elsewhere/ADDRESS".
#pragma once

#include <string>

// An empty address means the program's own server. Directories and addresses end in a slash. Capital letters
// in an address make no difference.
std::string findServerFolder(const std::string& data, const std::string& address);

// Locks the folder until this program ends, since two running games would overwrite each other's settings.
// False when another program has locked the folder.
bool holdFolder(const std::string& folder);
