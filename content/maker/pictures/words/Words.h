// The words of picture recipes, such as `button` and `ground`.
#pragma once

#include <span>

#include "pictures/Drawing.h"
#include "pictures/Recipe.h"

struct NamedWord {
  std::string_view name;
  RecipeWord paint;
};

std::span<const NamedWord> surfaceWords();  // buttons, plates and the like
std::span<const NamedWord> thingWords();
std::span<const NamedWord> peopleWords();
std::span<const NamedWord> worldWords();
std::span<const NamedWord> partWords();  // `ground`, `block` and the other words that build an IsoScene

inline const Colour kInk = colour("ink");
inline const Colour kWhite = colour("white");
constexpr double kLine = 2.5;  // the usual width of outlines, in points
