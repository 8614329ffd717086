// Makes the servers' files: packages for players to download, databases and texts.
#pragma once

#include "Maker.h"

// Writes into "build/content.server" when `paths.out` is "build/content".
bool makePackages(const MakerPaths& paths);
