// What the recipe words share. Each file beside this one holds the words of one theme and lists them.
#pragma once

#include <span>

#include "pictures/Drawing.h"
#include "pictures/Recipe.h"

struct NamedWord {
  std::string_view name;
  RecipeWord paint;
};

std::span<const NamedWord> surfaceWords();  // the layers above them stand in the room they leave inside
std::span<const NamedWord> thingWords();
std::span<const NamedWord> peopleWords();
std::span<const NamedWord> worldWords();
std::span<const NamedWord> partWords();  // these only add to the scene of a `ground`

inline const Colour kInk = colour("ink");
inline const Colour kWhite = colour("white");
constexpr double kLine = 2.5;  // of an outline
