// The words of recipes. Each file in this folder has those of one subject.
#pragma once

#include <span>

#include "pictures/Drawing.h"
#include "pictures/Recipe.h"

struct NamedWord {
  std::string_view name;
  RecipeWord paint;
};

std::span<const NamedWord> surfaceWords();  // later layers are painted inside the surface
std::span<const NamedWord> thingWords();
std::span<const NamedWord> peopleWords();
std::span<const NamedWord> worldWords();
std::span<const NamedWord> partWords();  // each adds a part to the scene of a `ground`

inline const Colour kInk = colour("ink");
inline const Colour kWhite = colour("white");
constexpr double kLine = 2.5;  // width of outlines
