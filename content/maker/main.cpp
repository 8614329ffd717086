#include <algorithm>
#include <cstdio>
#include <fstream>
#include <utility>

#include "Maker.h"
#include "Texts.h"
#include "pictures/Picture.h"

namespace fs = std::filesystem;

namespace {

std::string fingerprint(const MakerStep& step, const fs::path& source) {
  std::vector<fs::path> files;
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
  std::string text = makerPrint();
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

std::string escaped(const std::string& text) {
  std::string line;
  for (char c : text) line += c == '\n' ? "\\n" : std::string(1, c);
  return line;
}

// Prints the rows that the language's file of translations lacks.
int listMissing(const fs::path& source, const std::string& code) {
  const int number = findLanguage(code);
  Schema schema;
  Translations translations;
  if (!readSchema(source, schema) || !translations.read(source)) return 1;
  if (number == 0 || number == kEnglishLanguage) {
    std::fprintf(stderr, "no language with a file of its own: %s\n", code.c_str());
    return 2;
  }
  const Language& language = kLanguages[number - 1];
  const std::vector<EnglishText> texts = readEnglishTexts(schema);
  std::string table;
  for (const EnglishText& text : translations.missing(texts, language)) {
    const std::string from = text.where.substr(0, text.where.find('.'));
    if (from != std::exchange(table, from)) std::printf("# %s\n", from.c_str());
    std::printf("%s\t\t\n", escaped(text.text).c_str());
  }
  for (const auto& lines : {translations.leftovers(texts, language), translations.wrongMarks(language)}) {
    for (const std::string& line : lines) std::fprintf(stderr, "%s\n", escaped(line).c_str());
  }
  return 0;
}

}  // namespace

int main(int argc, char** argv) {
  const bool missing = argc == 5 && std::string(argv[3]) == "--missing";
  if (argc != 3 && !missing) {
    std::fprintf(stderr, "usage: maker SOURCE OUT [--missing LANGUAGE]\n");
    return 2;
  }
  MakerPaths paths{argv[1], argv[2]};
  if (missing) return listMissing(paths.source, argv[4]);
  fs::path stamps = paths.out.string() + ".made";
  fs::create_directories(paths.out);
  fs::create_directories(stamps);
  bool remake = false;
  for (const MakerStep& step : makerSteps()) {
    std::string print = fingerprint(step, paths.source);
    if (!remake && readFile(stamps / step.name) == print) continue;
    remake = true;
    std::printf("making %s\n", step.name);
    std::fflush(stdout);
    if (!step.make(paths)) return 1;
    std::ofstream(stamps / step.name, std::ios::binary) << print;
  }
  return 0;
}
