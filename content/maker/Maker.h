// The content maker: turns the sources in content/ into the files that the game and its servers load.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct MakerPaths {
  std::filesystem::path source;  // the folder content/ of the repository
  std::filesystem::path out;     // the application's package
};

// One kind of content, made again when its sources have changed.
struct MakerStep {
  const char* name;
  std::vector<const char*> sources;  // folders or files, relative to the source folder
  // Returns false and reports on stderr when something is wrong.
  bool (*make)(const MakerPaths&);
};

// All steps in their order; a step may read what earlier steps have written.
const std::vector<MakerStep>& makerSteps();

// Identifies this build of the maker.
const std::string& makerPrint();
