#include "PictureSteps.h"

#include <algorithm>
#include <cstdio>
#include <set>
#include <sstream>

#include "Parallel.h"
#include "Recipe.h"
#include "Sheet.h"

namespace fs = std::filesystem;

namespace {

// Returns a text that changes with the maker, and with the names, sizes and recipes of the group's pictures.
std::string printOf(const PictureGroup& group) {
  std::ostringstream text;
  text << makerPrint();
  for (const PictureLine& line : group.lines) {
    text << line.name << ' ' << line.size.width << 'x' << line.size.height << ' ' << line.recipe << '\n';
  }
  return text.str();
}

fs::path stampOf(const MakerPaths& paths, const PictureGroup& group) {
  std::string name = group.target;
  std::replace(name.begin(), name.end(), '/', '+');
  return fs::path(paths.out.string() + ".made") / "drawn" / name;
}

bool isDrawn(const MakerPaths& paths, const PictureGroup& group) {
  return fs::exists(paths.out / group.target) && readFile(stampOf(paths, group)) == printOf(group);
}

bool drawGroup(const MakerPaths& paths, const PictureGroup& group) {
  std::vector<Frame> frames;
  std::set<std::string> names;
  for (const PictureLine& line : group.lines) {
    std::string problem;
    if (!names.insert(line.name).second) problem = "a second " + line.name + " in " + group.target;
    frames.push_back({line.name, paintRecipe(line.recipe, line.size, pressOfName(line.name), problem)});
    if (problem.empty()) continue;
    std::fprintf(stderr, "%s: %s\n", line.where.c_str(), problem.c_str());
    return false;
  }
  if (group.isSheet()) return saveSheet(frames, paths.out / group.target);
  return savePng(frames[0].picture, paths.out / group.target);
}

double workOf(const PictureGroup& group) {
  double area = 0;
  for (const PictureLine& line : group.lines) area += line.size.width * line.size.height + 2000;
  return area;
}

}  // namespace

bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups) {
  std::erase_if(groups, [&](const PictureGroup& group) { return isDrawn(paths, group); });
  // Draws the largest groups first, so that the processor's cores finish at about the same time.
  std::stable_sort(groups.begin(), groups.end(),
                   [](const PictureGroup& a, const PictureGroup& b) { return workOf(a) > workOf(b); });
  std::atomic<bool> good = true;
  inParallel(groups.size(), [&](size_t i) {
    if (drawGroup(paths, groups[i]))
      saveFile(stampOf(paths, groups[i]), printOf(groups[i]));
    else
      good = false;
  });
  return good;
}

bool makePictures(const MakerPaths& paths) {
  std::vector<PictureGroup> groups;
  return readPictureLists(paths.source / "pictures", groups) && addIcons(paths.source, groups) &&
         addFlags(paths.source, groups) && drawGroups(paths, groups);
}
