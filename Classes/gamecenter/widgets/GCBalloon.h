// A speech balloon as high as its text. Its middle is at {x, 0} in `row`.
#pragma once

#include <string>

#include "engine/graphics/Label.h"

struct GCBalloon {
  enum Lines { kAbove = 1, kBelow = 2, kBoth = 3 };  // free lines, for a heading and for buttons
  GCBalloon(Node* row, const std::string& text, bool tailLeft, float x, Lines lines);
  float top = 0, bottom = 0;  // the middles of the free lines
  float left = 0, right = 0;  // where the text begins and ends
  Size size;
};
