// What somebody says: a speech balloon as high as its text. The origin of the row is its middle.
#pragma once

#include <string>

#include "engine/graphics/Label.h"

struct GCBalloon {
  enum Lines { kAbove = 1, kBelow = 2, kBoth = 3 };  // free for a heading and for buttons
  // The tail points left, or right. The text is cut when it is longer than any that can be sent.
  GCBalloon(Node* row, const std::string& text, bool tailLeft, float x, Lines lines);
  static float heightOf(const std::string& text, Lines lines);
  float top = 0, bottom = 0;  // the middles of the two lines
  float left = 0, right = 0;  // where texts begin and end
  Size size;
  std::string text;
};
