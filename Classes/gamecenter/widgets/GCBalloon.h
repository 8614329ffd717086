// What somebody says: a speech balloon as high as its text. The origin of the row is its middle.
#pragma once

#include <string>

#include "engine/graphics/Label.h"

struct GCBalloon {
  // The tail points left, or right. The text is cut when it is longer than any that can be sent.
  GCBalloon(Node* row, const std::string& text, bool tailLeft, float x);
  static float heightOf(const std::string& text);
  float top = 0, bottom = 0;  // the middles of the lines above and below the text
  float left = 0, right = 0;  // where texts begin and end
  Size size;
  std::string text;
};
