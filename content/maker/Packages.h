// Makes the servers' files: packages for players to download, databases and texts.
#pragma once

#include "Maker.h"

// Writes into a folder beside the application's package, with ".server" added to its name.
bool makePackages(const MakerPaths& paths);
