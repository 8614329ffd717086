// Named recipes for the things in the restaurant and on the farm (content/pictures/stock).
#pragma once

#include <filesystem>
#include <map>
#include <string>

class Stock {
 public:
  bool read(const std::filesystem::path& pictures);

  // `picture` is a name from the stock, a recipe, or an emoji. `objectType` gives an emoji its surroundings,
  // such as soil under a vegetable; 0: a thing that cannot be placed.
  std::string recipeOf(const std::string& picture, int objectType) const;

 private:
  std::string find(const std::string& picture, int objectType) const;
  std::map<std::string, std::string> recipes_;
};
