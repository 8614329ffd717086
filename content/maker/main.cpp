#include <algorithm>
#include <cstdio>
#include <fstream>

#include "Maker.h"
#include "pictures/Picture.h"

namespace fs = std::filesystem;

namespace {

// What a step was made from: names, sizes and times of all its source files, and the maker itself.
std::string fingerprint(const MakerStep& step, const fs::path& source, const fs::path& maker) {
  std::vector<fs::path> files = {maker};
  for (const char* name : step.sources) {
    fs::path path = source / name;
    if (fs::is_regular_file(path)) files.push_back(path);
    if (!fs::is_directory(path)) continue;
    for (const auto& entry : fs::recursive_directory_iterator(path)) {
      if (entry.is_regular_file()) files.push_back(entry.path());
    }
  }
  std::vector<std::string> lines;
  for (const fs::path& file : files) {
    lines.push_back(file.string() + " " + std::to_string(fs::file_size(file)) + " " +
                    std::to_string(fs::last_write_time(file).time_since_epoch().count()));
  }
  std::sort(lines.begin(), lines.end());
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) {
    std::fprintf(stderr, "usage: maker SOURCE OUT\n");
    return 2;
  }
  MakerPaths paths{argv[1], argv[2]};
  fs::path stamps = paths.out.string() + ".made";
  fs::create_directories(paths.out);
  fs::create_directories(stamps);
  bool remake = false;  // a step may read what the ones before it wrote
  for (const MakerStep& step : makerSteps()) {
    std::string print = fingerprint(step, paths.source, fs::canonical("/proc/self/exe"));
    if (!remake && readFile(stamps / step.name) == print) continue;
    remake = true;
    std::printf("making %s\n", step.name);
    std::fflush(stdout);
    if (!step.make(paths)) return 1;
    std::ofstream(stamps / step.name, std::ios::binary) << print;
  }
  return 0;
}
