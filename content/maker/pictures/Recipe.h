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

// What can differ between pictures of the same recipe, besides their size.
struct PaintLook {
  Press press = Press::Normal;
  int direction = 0;     // quarter turns of the parts on a `ground`
  double tileWidth = 0;  // points; 0: as large as the box allows
};

// Reads the state from a picture's name: "_pressed" or "_p", "_inactive", "_disabled" or "_d".
Press pressOfName(std::string_view frameName);

// One word of a recipe while it is painted.
struct Layer {
  cairo_t* pen = nullptr;
  Box box;  // where to paint
  PaintLook look;
  std::vector<std::string> words;  // parameters without a name, in their order
  std::map<std::string, std::string, std::less<>> options;
  std::string problem;  // set when the word does not understand its parameters

  // Collects the parts on a `ground`, which are painted together.
  IsoScene* scene = nullptr;

  // Set by a surface for the layers above it: the room inside, and how deep the surface is pressed.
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
Picture paintRecipe(const std::string& recipe, Size points, const PaintLook& look, std::string& problem);

using RecipeWord = void (*)(Layer&);
RecipeWord findRecipeWord(std::string_view name);
bool isScenePart(RecipeWord word);  // whether the word only adds to a scene
