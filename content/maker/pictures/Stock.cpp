#include "Stock.h"

#include <algorithm>

#include "PictureList.h"
#include "Recipe.h"

bool Stock::read(const std::filesystem::path& pictures) {
  std::vector<PictureGroup> groups;
  if (!readPictureLists(pictures / "stock", groups)) return false;
  for (const PictureGroup& group : groups) {
    for (const PictureLine& line : group.lines) recipes_[line.name] = line.recipe;
  }
  return true;
}

// In a recipe, "like NAME" stands for the layers of the recipe that has this name in the stock.
std::string Stock::recipeOf(const std::string& picture, int objectType) const {
  const std::string like = "like ";
  std::string recipe = find(picture, objectType);
  for (size_t at = 0; (at = recipe.find(like, at)) != std::string::npos;) {
    const size_t name = at + like.size(), end = std::min(recipe.find(' ', name), recipe.size());
    auto other = recipes_.find(recipe.substr(name, end - name));
    if (other == recipes_.end()) {
      at = end;  // painting the recipe will report the unknown name
    } else {
      recipe.replace(at, end - at, other->second);
    }
  }
  return recipe;
}

std::string Stock::find(const std::string& picture, int objectType) const {
  auto named = recipes_.find(picture);
  if (named != recipes_.end()) return named->second;
  if (findRecipeWord(picture.substr(0, picture.find(' ')))) return picture;
  auto dress = recipes_.find("type:" + std::to_string(objectType));
  std::string recipe = dress == recipes_.end() ? "emoji PICTURE shadow" : dress->second;
  const std::string place = "PICTURE";
  for (size_t at = recipe.find(place); at != std::string::npos;
       at = recipe.find(place, at + picture.size())) {
    recipe.replace(at, place.size(), picture);
  }
  return recipe;
}
