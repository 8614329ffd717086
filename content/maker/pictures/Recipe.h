// A recipe is a line of text that says how a picture is painted: layers from back to front, parted by " + ".
// Each layer is a word with its parameters; content/pictures/README.md lists the words. For example:
//   button go + emoji 🍕 at=30,50% size=40 + text "Cook"
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "IsoScene.h"
#include "Picture.h"

enum class Press { Normal, Pressed, Disabled };

// Finds out whether a picture shows a pressed or disabled button, from an end of its name such as "_pressed".
Press pressOfName(std::string_view frameName);

// One layer of a recipe while it is painted.
struct Layer {
  cairo_t* pen = nullptr;
  Box box;  // where to paint
  Press press = Press::Normal;
  std::vector<std::string> words;  // the parameters without "=", in their order
  std::map<std::string, std::string, std::less<>> options;
  std::string problem;  // what is wrong with the parameters; empty: nothing

  IsoScene* scene = nullptr;  // collects the parts on a `ground`, which are painted together

  Box inside;       // the room for the next layers, such as the space inside a button
  double sunk = 0;  // how many points lower the next layers are painted, as on a pressed button

  bool has(std::string_view flag) const;
  std::string word(size_t index, const char* otherwise = "") const;
  Colour colourAt(size_t index, const char* otherwise);
  Colour colourOf(const char* option, const char* otherwise);
  double number(const char* option, double otherwise);
  IsoPoint point(const char* option, const IsoPoint& otherwise);
};

// Fills `problem` when the recipe is wrong.
Picture paintRecipe(const std::string& recipe, Size points, Press press, std::string& problem);

using RecipeWord = void (*)(Layer&);
RecipeWord findRecipeWord(std::string_view name);
bool isScenePart(RecipeWord word);  // true for `ground` and for the parts that stand on it
