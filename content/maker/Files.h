// Copies the files of content/files into the package, unchanged.
#pragma once

#include "Maker.h"

bool makeFiles(const MakerPaths& paths);
