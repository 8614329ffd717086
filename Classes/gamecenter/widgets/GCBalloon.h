// What somebody says: a speech balloon as high as its text. The origin of the row is its middle.
#pragma once

#include <string>

#include "engine/graphics/Label.h"

struct GCBalloon {
  // The tail points left, or right. A line below the text is free for buttons, and another one above it when
  // there is a heading. The text is cut when it is longer than any that can be sent.
  GCBalloon(Node* row, const std::string& text, bool tailLeft, float x, bool hasHeading);
  static float heightOf(const std::string& text, bool hasHeading);
  float top = 0, bottom = 0;  // the middles of the two lines
  float left = 0, right = 0;  // where texts begin and end
  Size size;
  std::string text;
};
