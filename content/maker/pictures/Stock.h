// Named drawing instructions ("recipes") for pictures of things in the restaurant and on the farm.
// They are in content/pictures/stock.
#pragma once

#include <filesystem>
#include <map>
#include <string>

class Stock {
 public:
  bool read(const std::filesystem::path& pictures);

  // `picture` is a name from the stock, a recipe, or an emoji. An emoji gets the surroundings of its
  // `objectType`, such as soil under a vegetable; 0 is for things that cannot be placed, as dishes.
  std::string recipeOf(const std::string& picture, int objectType) const;

 private:
  std::string find(const std::string& picture, int objectType) const;
  std::map<std::string, std::string> recipes_;
};
