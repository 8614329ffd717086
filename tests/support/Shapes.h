// Languages and window sizes for `toolkit_gallery` and `window_gallery`.
#pragma once

#include <string>
#include <vector>

#include "core/Languages.h"

struct Shape {
  std::string name;
  int language, width, height;
};

inline std::vector<Shape> allShapes() {
  std::vector<Shape> shapes = {{"narrow", kEnglishLanguage, 1024, 768},
                               {"wide", kEnglishLanguage, 2340, 1080}};
  for (int language = 1; language <= kLanguageCount; ++language)
    shapes.push_back({kLanguages[language - 1].locale, language, 1280, 720});
  return shapes;
}
