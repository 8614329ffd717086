// Makes the databases of the game and of the servers from the tables in content/data.
#pragma once

#include "Maker.h"

bool makeDatabases(const MakerPaths& paths);
