// The game keeps its files apart for each server. Those for the program's own server are in the data
// directory itself, those for another one in the folder "elsewhere/ADDRESS" below it.
#pragma once

#include <string>

// An empty address means the program's own server. Directories and addresses end in a slash. Capital letters
// in an address make no difference.
std::string findServerFolder(const std::string& data, const std::string& address);

// Keeps other programs out of the folder until this one ends, since they would overwrite each other's
// settings. False when another program holds it.
bool holdFolder(const std::string& folder);
