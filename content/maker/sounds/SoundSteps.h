#pragma once

#include "Maker.h"

bool makeSounds(const MakerPaths& paths);  // content/sounds/*.txt
