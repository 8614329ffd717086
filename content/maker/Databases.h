// The game's databases, made from the tables in content/data.
#pragma once

#include "Maker.h"

bool makeDatabases(const MakerPaths& paths);
