// Reads the text files of a folder line by line, with messages that name file and line.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

struct TextLine {
  std::string where;  // file and line
  std::string text;   // the line without its comment
  bool indented = false;

  // Reports on stderr what is wrong with the line, and returns false.
  bool refuse(const std::string& why) const;
};

// Calls `read` with each line that is neither empty nor a comment. When `read` returns false, this function
// stops and returns false, too.
bool readTextFiles(const std::filesystem::path& folder, const std::function<bool(const TextLine&)>& read);

std::vector<std::string> splitWords(const std::string& text);
bool readNumber(const std::string& text, double& number);
bool readPair(const std::string& text, char between, double& first, double& second);  // "48x24" or "3,-4"
