// Finds and locks the folder in which the game keeps its files for one server.
#pragma once

#include <string>

// An empty address means the program's own server. Directories and addresses end in a slash.
std::string findServerFolder(const std::string& data, const std::string& address);

// Locks the folder until this program ends. False when another program has locked the folder.
bool holdFolder(const std::string& folder);
