// Reads content/pictures/stock: named recipes that draw the things in the restaurant and on the farm.
#pragma once

#include <filesystem>
#include <map>
#include <string>

class Stock {
 public:
  bool read(const std::filesystem::path& pictures);

  // `picture`: a name from the stock, a recipe, or an emoji to be drawn as an object of this type.
  std::string recipeOf(const std::string& picture, int objectType) const;

 private:
  std::string find(const std::string& picture, int objectType) const;
  std::map<std::string, std::string> recipes_;
};
