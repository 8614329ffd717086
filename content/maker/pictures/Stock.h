// Recipes with a name, for the things that stand in the restaurant and on the farm (content/pictures/stock).
// The icon of a thing and its look in the playing field come from the same recipe.
#pragma once

#include <filesystem>
#include <map>
#include <string>

class Stock {
 public:
  bool read(const std::filesystem::path& pictures);

  // The recipe for a record's `~picture`: a name of the stock, a recipe, or an emoji, which the object's type
  // dresses up (a vegetable stands in a bed, a dish on a stove). Type 0 is for things that are no placed
  // objects.
  std::string recipeOf(const std::string& picture, int objectType) const;

 private:
  std::string find(const std::string& picture, int objectType) const;
  std::map<std::string, std::string> recipes_;
};
