// The content maker: turns the sources in content/ into the files that the game and its servers load.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct MakerPaths {
  std::filesystem::path source;  // the folder content/ of the repository
  std::filesystem::path out;     // the application's package, a folder
};

// A step makes one kind of content. It runs when its sources or the maker have changed, and whenever an
// earlier step has run.
struct MakerStep {
  const char* name;
  std::vector<const char*> sources;  // folders or files, relative to the source folder
  // Returns false and reports on stderr when something is wrong.
  bool (*make)(const MakerPaths&);
};

// All steps in their order; a step may read what earlier steps have written.
const std::vector<MakerStep>& makerSteps();

// Returns a text that changes with the maker's program, so that a changed maker makes all content anew.
const std::string& makerPrint();
