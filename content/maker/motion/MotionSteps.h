// The maker's steps for animations, particles and maps.
#pragma once

#include "Maker.h"

bool makeParticles(const MakerPaths& paths);   // content/particles/*.txt
bool makeMaps(const MakerPaths& paths);        // content/maps/*.txt
bool makeAnimations(const MakerPaths& paths);  // content/animations/*.txt
