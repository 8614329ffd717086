// Named recipes for the things in the restaurant and on the farm (content/pictures/stock). A thing's icon and
// its picture on the playing field come from the same recipe.
#pragma once

#include <filesystem>
#include <map>
#include <string>

class Stock {
 public:
  bool read(const std::filesystem::path& pictures);

  // Returns the recipe for `picture`, which is a name from the stock, a recipe, or an emoji. An emoji gets
  // the surroundings of its object type, such as soil under a vegetable. Type 0 is for things that cannot be
  // placed.
  std::string recipeOf(const std::string& picture, int objectType) const;

 private:
  std::string find(const std::string& picture, int objectType) const;
  std::map<std::string, std::string> recipes_;
};
