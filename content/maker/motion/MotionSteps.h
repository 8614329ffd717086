// The steps of the maker for everything that moves, and for the ground it moves on.
#pragma once

#include "Maker.h"

bool makeParticles(const MakerPaths& paths);   // content/particles/*.txt
bool makeMaps(const MakerPaths& paths);        // content/maps/*.txt
bool makeAnimations(const MakerPaths& paths);  // content/animations/*.txt
