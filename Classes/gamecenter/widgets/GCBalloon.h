// A speech balloon, high enough for its text. The balloon's middle is at {x, 0} in `row`.
#pragma once

#include <string>

#include "engine/graphics/Label.h"

struct GCBalloon {
  enum Lines { kAbove = 1, kBelow = 2, kBoth = 3 };  // on which side of the text a line stays free
  GCBalloon(Node* row, const std::string& text, bool tailLeft, float x, Lines lines);
  float top = 0, bottom = 0;  // y of the free lines above and below the text, for a heading or buttons
  float left = 0, right = 0;  // x of the balloon's inner edges
  Size size;
};
