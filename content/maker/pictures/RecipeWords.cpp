#include "words/Words.h"

RecipeWord findRecipeWord(std::string_view name) {
  for (auto words : {surfaceWords(), thingWords(), peopleWords(), worldWords(), partWords()}) {
    for (const NamedWord& word : words) {
      if (word.name == name) return word.paint;
    }
  }
  return nullptr;
}

bool isScenePart(RecipeWord word) {
  for (const NamedWord& part : partWords()) {
    if (part.paint == word) return true;
  }
  return false;
}
