// No server sees what was played on another: a data directory belongs to the server it was first used with,
// and every other one has a folder of its own in it.
#pragma once

#include <string>

// Where the game keeps its files for a server; an empty address is the program's own server. Directories end
// in a slash.
std::string findServerFolder(const std::string& data, const std::string& address,
                             const std::string& storeKey);
