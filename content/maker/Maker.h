// The content maker: turns the readable sources in content/ into the files the game loads.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct MakerPaths {
  std::filesystem::path source;  // the folder content/ of the repository
  std::filesystem::path out;     // the application's package, to which the game's file names are relative
};

// One kind of content, which is made again when the maker or one of its sources has changed.
struct MakerStep {
  const char* name;
  std::vector<const char*> sources;  // folders or files, relative to the source folder
  // Writes the files and returns true, or reports on stderr what is wrong in which source line and returns
  // false.
  bool (*make)(const MakerPaths&);
};

// All steps in their order; a step may read what earlier steps have written.
const std::vector<MakerStep>& makerSteps();

// Identifies this build of the maker. Files that another build has made are made again.
const std::string& makerPrint();
