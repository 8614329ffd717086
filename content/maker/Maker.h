// The content maker: turns the readable sources in content/ into the files the game loads.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct MakerPaths {
  std::filesystem::path source;  // the folder content/ of the repository
  std::filesystem::path out;     // the application's package: what the game's relative file names start from
};

// One kind of content. It is made again when the maker or one of its sources has changed.
struct MakerStep {
  const char* name;
  std::vector<const char*> sources;  // folders or files, relative to the source folder
  // Writes its files and returns true, or says on stderr what is wrong in which source line and returns
  // false.
  bool (*make)(const MakerPaths&);
};

// All steps in their order; a later step may read what an earlier one wrote.
const std::vector<MakerStep>& makerSteps();

// Tells this maker from others: what another one made is made again.
const std::string& makerPrint();
