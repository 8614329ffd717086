// Makes the files of the servers: packages for players to download, databases and texts.
#pragma once

#include "Maker.h"

// Writes beside the application's package, into a folder with ".server" added to its name.
bool makePackages(const MakerPaths& paths);
