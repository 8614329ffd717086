#include "Files.h"

namespace fs = std::filesystem;

bool makeFiles(const MakerPaths& paths) {
  fs::copy(paths.source / "files", paths.out,
           fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  return true;
}
