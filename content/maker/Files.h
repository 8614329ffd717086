// Files that are shipped as they stand: content/files/ is laid over the package.
#pragma once

#include "Maker.h"

bool makeFiles(const MakerPaths& paths);
