#include "PictureList.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

namespace {

using Texts = std::vector<std::string>;

// Reads the choices in a brace: "a,b,c", "01..12", or "a|b|c" for choices that contain commas.
Texts choicesOf(const std::string& inside) {
  Texts choices;
  size_t dots = inside.find("..");
  if (dots != std::string::npos) {
    std::string first = inside.substr(0, dots);
    int last = std::atoi(inside.c_str() + dots + 2);
    for (int i = std::atoi(first.c_str()); i <= last; i++) {
      char number[16];
      std::snprintf(number, sizeof number, "%0*d", int(first.size()), i);
      choices.push_back(number);
    }
    return choices;
  }
  char parting = inside.find('|') == std::string::npos ? ',' : '|';
  for (size_t start = 0; start <= inside.size();) {
    size_t end = std::min(inside.find(parting, start), inside.size());
    choices.push_back(inside.substr(start, end - start));
    start = end + 1;
  }
  return choices;
}

bool findBrace(const std::string& text, size_t from, size_t& open, size_t& close) {
  open = text.find('{', from);
  close = open == std::string::npos ? open : text.find('}', open);
  return close != std::string::npos;
}

struct Expanded {
  std::string name;
  std::vector<size_t> places;  // for each brace in the name, the index of the chosen text
  Texts texts;
};

std::vector<Expanded> expandName(const std::string& name) {
  size_t open = 0, close = 0;
  if (!findBrace(name, 0, open, close)) return {{name, {}, {}}};
  std::vector<Expanded> all;
  Texts choices = choicesOf(name.substr(open + 1, close - open - 1));
  for (size_t i = 0; i < choices.size(); i++) {
    for (Expanded rest : expandName(name.substr(close + 1))) {
      rest.name = name.substr(0, open) + choices[i] + rest.name;
      rest.places.insert(rest.places.begin(), i);
      rest.texts.insert(rest.texts.begin(), choices[i]);
      all.push_back(rest);
    }
  }
  return all;
}

bool fillRecipe(std::string& recipe, const Expanded& name) {
  size_t open = 0, close = 0;
  while (findBrace(recipe, 0, open, close)) {
    std::string inside = recipe.substr(open + 1, close - open - 1);
    // In a recipe, "{a,b}" makes the same choice (first or second) as the name's first brace, "{2:a,b}" the
    // same as the name's second brace.
    size_t leader = 0;
    if (inside.size() > 1 && inside[1] == ':' && std::isdigit(inside[0])) {
      leader = size_t(inside[0] - '1');
      inside.erase(0, 2);
    }
    Texts choices = choicesOf(inside);
    if (leader >= name.places.size() || name.places[leader] >= choices.size()) return false;
    recipe.replace(open, close - open + 1, choices[name.places[leader]]);
  }
  for (size_t dollar = recipe.find('$'); dollar != std::string::npos; dollar = recipe.find('$', dollar + 1)) {
    size_t index = dollar + 1 < recipe.size() ? size_t(recipe[dollar + 1] - '1') : 9;
    if (index < name.texts.size()) recipe.replace(dollar, 2, name.texts[index]);
  }
  return true;
}

bool complain(const std::string& where, const char* what) {
  std::fprintf(stderr, "%s: %s\n", where.c_str(), what);
  return false;
}

bool readLine(const std::string& text, PictureLine& line) {
  char name[200];
  int recipeAt = 0;
  if (std::sscanf(text.c_str(), "%199s %lfx%lf %n", name, &line.size.width, &line.size.height, &recipeAt) !=
      3) {
    return complain(line.where, "expected NAME WIDTHxHEIGHT RECIPE");
  }
  if (line.size.width < 1 || line.size.height < 1 || line.size.width > 4000 || line.size.height > 4000) {
    return complain(line.where, "a picture has 1 to 4000 points on each side");
  }
  line.name = name;
  line.recipe = text.substr(size_t(recipeAt));
  return true;
}

// Pictures for a folder get a group each, those for a sheet share one.
void addPicture(std::vector<PictureGroup>& groups, const std::string& target, const PictureLine& picture) {
  bool isFolder = target.ends_with("/");
  groupOf(groups, isFolder ? target + picture.name : target).lines.push_back(picture);
}

Texts targetsOf(const std::string& text) {
  Texts targets;
  std::istringstream words(text);
  for (std::string word; words >> word;) targets.push_back(packagePath(word));
  return targets;
}

// Reads a file's lines, and adds each line that starts with a space to the line before. Added lines and
// remarks become empty lines, so that messages have the right line numbers.
Texts joinedLines(const fs::path& file) {
  Texts lines;
  std::ifstream in(file);
  for (std::string text; std::getline(in, text);) {
    while (!text.empty() && (text.back() == ' ' || text.back() == '\r')) text.pop_back();
    bool carriesOn = !text.empty() && text[0] == ' ' && !lines.empty();
    size_t owner = lines.size();
    while (carriesOn && owner > 1 && lines[owner - 1].empty()) owner--;
    if (carriesOn) lines[owner - 1] += text;
    lines.push_back(carriesOn || text.starts_with('#') ? "" : text);
  }
  return lines;
}

}  // namespace

std::string packagePath(const std::string& shortPath) {
  for (const char* tree : {"fixed", "fluid"}) {
    if (shortPath.starts_with(std::string(tree) + "/")) {
      return "download/files/" + std::string(tree) + "Image" + shortPath.substr(5);
    }
  }
  return shortPath;
}

PictureGroup& groupOf(std::vector<PictureGroup>& groups, const std::string& shortPath) {
  std::string target = packagePath(shortPath);
  for (PictureGroup& group : groups) {
    if (group.target == target) return group;
  }
  return groups.emplace_back(PictureGroup{target, {}});
}

bool expandLine(const PictureLine& line, std::vector<PictureLine>& expanded) {
  for (const Expanded& name : expandName(line.name)) {
    PictureLine one = line;
    one.name = name.name;
    if (!fillRecipe(one.recipe, name))
      return complain(line.where, "a brace without a fitting choice in the name");
    expanded.push_back(one);
  }
  return true;
}

bool readPictureLists(const fs::path& folder, std::vector<PictureGroup>& groups) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::directory_iterator(folder)) {
    if (entry.path().extension() == ".txt") files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  for (const fs::path& file : files) {
    Texts targets;
    Texts lines = joinedLines(file);
    for (size_t i = 0; i < lines.size(); i++) {
      PictureLine line{file.string() + ":" + std::to_string(i + 1), {}, {}, {}};
      if (lines[i].empty()) continue;
      if (lines[i].starts_with("@ ")) {
        targets = targetsOf(lines[i].substr(2));
        continue;
      }
      if (targets.empty()) return complain(line.where, "a picture before the first '@ target'");
      std::vector<PictureLine> pictures;
      if (!readLine(lines[i], line) || !expandLine(line, pictures)) return false;
      for (const std::string& target : targets) {
        for (const PictureLine& picture : pictures) addPicture(groups, target, picture);
      }
    }
  }
  return true;
}
