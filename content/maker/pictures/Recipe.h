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

// Reads the end of a picture's name: "_pressed" and "_p" mean Pressed; "_inactive", "_disabled", "_disable"
// and "_d" mean Disabled.
Press pressOfName(std::string_view frameName);

// One layer of a recipe while it is painted.
struct Layer {
  cairo_t* pen = nullptr;
  Box box;  // where to paint
  Press press = Press::Normal;
  std::vector<std::string> words;  // parameters without a name, in their order
  std::map<std::string, std::string, std::less<>> options;
  std::string problem;  // what is wrong with the parameters; empty: nothing

  // Collects the parts on a `ground`, which are painted together.
  IsoScene* scene = nullptr;

  // A surface, such as a button, sets these two for the layers after it: the room inside the surface, and how
  // many points lower those layers are painted because the button is pressed.
  Box inside;
  double sunk = 0;

  bool has(std::string_view flag) const;
  std::string word(size_t index, const char* otherwise = "") const;
  Colour colourAt(size_t index, const char* otherwise);
  Colour colourOf(const char* option, const char* otherwise);
  double number(const char* option, double otherwise);
  IsoPoint point(const char* option, const IsoPoint& otherwise);
};

// Fills `problem` and returns an unfinished picture when the recipe is not understood.
Picture paintRecipe(const std::string& recipe, Size points, Press press, std::string& problem);

using RecipeWord = void (*)(Layer&);
RecipeWord findRecipeWord(std::string_view name);
bool isScenePart(RecipeWord word);  // `ground` or a part that stands on one
