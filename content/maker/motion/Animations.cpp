#include <algorithm>
#include <cstdio>

#include "AnimationText.h"
#include "MotionSteps.h"
#include "Tsv.h"
#include "pictures/PictureSteps.h"
#include "pictures/Stock.h"

namespace {

class Tables {
 public:
  explicit Tables(const MakerPaths& paths) : paths_(paths) {}

  // Adds the cells of each record whose `column` has one of the `values`, which are parted by commas.
  bool find(const std::string& name, const std::string& column, const std::string& values,
            std::vector<Cells>& found) {
    TsvTable& table = tables_[name];
    if (table.rows.empty() && !readTsv(paths_.source / "data" / (name + ".tsv"), table)) return false;
    for (const TsvTable::Row& row : table.rows) {
      if (("," + values + ",").find("," + table.cell(row, column) + ",") == std::string::npos) continue;
      Cells cells;
      for (const std::string& key : table.columns)
        cells[key[0] == '~' ? key.substr(1) : key] = table.cell(row, key);
      cells["#"] = std::to_string(found.size());
      found.push_back(cells);
    }
    return !found.empty();
  }

 private:
  const MakerPaths& paths_;
  std::map<std::string, TsvTable> tables_;
};

// Replaces "stock TYPE PICTURE" by the picture's recipe from content/pictures/stock. Words behind PICTURE,
// such as "tile=48 dir=2", are added to a recipe that begins with "ground". For a person, the first word
// behind PICTURE is the part to draw, such as "head".
std::string stockRecipe(const Stock& stock, const std::string& recipe) {
  auto words = splitWords(recipe);
  if (words.size() < 3 || words[0] != "stock") return recipe;
  std::string found = stock.recipeOf(words[2], std::atoi(words[1].c_str()));
  if (found.starts_with("person ") && words.size() > 3) {
    found = words[3] + found.substr(6, found.find(" + ") - 6);  // without what the person holds
    for (size_t i = 4; i < words.size(); ++i) found += " " + words[i];
  }
  if (!found.starts_with("ground ")) return found;
  size_t end = found.find(' ', 7);
  for (size_t i = words.size(); i-- > 3;) found.insert(end, " " + words[i]);
  return found;
}

// Adds an animation's pictures to its sheet. A picture that several animations share is added once, and must
// look the same in all of them.
bool addPictures(const WrittenAnimation& animation, const Stock& stock, PictureGroup& sheet,
                 std::map<std::string, std::string>& recipes) {
  sheet.target = animation.sheet;
  for (const auto& [key, picture] : animation.pictures) {
    PictureLine line = picture.line;
    std::string look = std::to_string(line.size.width) + " " + std::to_string(line.size.height) + line.recipe;
    std::string& known = recipes.try_emplace(line.name, look).first->second;
    if (known != look) {
      std::fprintf(stderr, "%s: another picture is called %s too\n", line.where.c_str(), line.name.c_str());
      return false;
    }
    auto isSame = [&](const PictureLine& other) { return other.name == line.name; };
    if (std::any_of(sheet.lines.begin(), sheet.lines.end(), isSame)) continue;
    line.recipe = stockRecipe(stock, line.recipe);
    sheet.lines.push_back(line);
  }
  return true;
}

}  // namespace

bool makeAnimations(const MakerPaths& paths) {
  Stock stock;
  if (!stock.read(paths.source / "pictures")) return false;
  Tables tables(paths);
  std::vector<WrittenAnimation> animations;
  auto find = [&](auto&&... words) { return tables.find(words...); };
  if (!readAnimations(paths.source / "animations", find, animations)) return false;

  std::map<std::string, PictureGroup> sheets;
  std::map<std::string, std::string> recipes;  // size and recipe, by the picture's name
  std::map<std::string, std::map<std::string, std::string>> packs;
  std::map<std::string, const WrittenAnimation*> last;  // the last animation of each name counts
  for (const WrittenAnimation& animation : animations) last[animation.name] = &animation;
  for (const WrittenAnimation& animation : animations) {
    if (last[animation.name] != &animation) continue;
    std::string problem, file = animation.name + ".sam";
    std::string bytes = writeSam(playAnimation(animation, problem), problem);
    if (!problem.empty()) {
      std::fprintf(stderr, "%s: %s in %s\n", animation.where.c_str(), problem.c_str(),
                   animation.name.c_str());
      return false;
    }
    if (!animation.pack.empty())
      packs[animation.pack][file] = bytes;
    else if (!saveFile(paths.out / file, bytes))
      return false;
    if (!addPictures(animation, stock, sheets[animation.sheet], recipes)) return false;
  }
  for (const auto& [path, files] : packs) {
    if (!saveFile(paths.out / path, writePack(files))) return false;
  }
  std::vector<PictureGroup> groups;
  for (auto& [target, group] : sheets) groups.push_back(std::move(group));
  return drawGroups(paths, groups);
}
