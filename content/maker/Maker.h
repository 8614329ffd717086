// The content maker: turns the sources in content/ into the files that the game and its servers load.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct MakerPaths {
  std::filesystem::path source;  // the folder content/ of the repository
  std::filesystem::path out;     // the application's package, to which the game's file names are relative
};

// One kind of content. It is made again when its sources or the maker have changed, or when an earlier step
// has run.
struct MakerStep {
  const char* name;
  std::vector<const char*> sources;  // folders or files, relative to the source folder
  // Writes the files. When something is wrong, reports it on stderr and returns false.
  bool (*make)(const MakerPaths&);
};

// All steps in their order; a step may read what earlier steps have written.
const std::vector<MakerStep>& makerSteps();

// Identifies this build of the maker. Files that another build has made are made again.
const std::string& makerPrint();
