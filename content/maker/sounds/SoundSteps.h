#pragma once

#include "Maker.h"

bool makeSounds(const MakerPaths& paths);  // from content/sounds/*.txt
