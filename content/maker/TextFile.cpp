#include "TextFile.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

bool TextLine::refuse(const std::string& why) const {
  std::fprintf(stderr, "%s: %s\n", where.c_str(), why.c_str());
  return false;
}

bool readTextFiles(const fs::path& folder, const std::function<bool(const TextLine&)>& read) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() == ".txt") files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  for (const fs::path& file : files) {
    std::ifstream in(file);
    TextLine line;
    int number = 0;
    while (std::getline(in, line.text)) {
      line.where = file.filename().string() + ":" + std::to_string(++number);
      if (line.text.starts_with("#")) continue;
      size_t remark = line.text.find("  # ");
      if (remark != std::string::npos) line.text.resize(remark);
      size_t start = line.text.find_first_not_of(" \t\r");
      if (start == std::string::npos) continue;
      line.indented = start > 0;
      line.text = line.text.substr(start, line.text.find_last_not_of(" \t\r") + 1 - start);
      if (!read(line)) return false;
    }
  }
  return true;
}

std::vector<std::string> splitWords(const std::string& text) {
  std::istringstream in(text);
  std::vector<std::string> words;
  for (std::string word; in >> word;) words.push_back(word);
  return words;
}

bool readNumber(const std::string& text, double& number) {
  char* end = nullptr;
  number = std::strtod(text.c_str(), &end);
  return end != text.c_str() && !*end;
}

bool readPair(const std::string& text, char between, double& first, double& second) {
  size_t at = text.find(between);
  return at != std::string::npos && readNumber(text.substr(0, at), first) &&
         readNumber(text.substr(at + 1), second);
}
