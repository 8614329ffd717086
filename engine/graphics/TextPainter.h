// Measures and paints texts for Label.
#pragma once

#include <string>

#include "engine/base/Geometry.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

struct TextStyle {
  std::string font;
  float fontSize = 12;
  Size box;  // lines wrap at its width; 0: they don't wrap
  HAlign horizontal = HAlign::Left;
  VAlign vertical = VAlign::Top;
  ColorA color;
  ColorA outlineColor{0, 0, 0, 255}, shadowColor{0, 0, 0, 0};
  int outline = 0, shadowBlur = 0;
  Size shadowOffset;
};

struct TextPicture : public Ref {
  Ptr<Texture> texture;  // null when there is nothing to see
  Rect box;              // the picture's place, in points from the lower left corner of the text's area
  bool init() { return true; }
};

// False when the font is a file that cannot be loaded.
bool hasFont(const std::string& font);
// Returns the size in points. Lines wrap at `wrapWidth`; 0: they don't wrap.
Size measureText(const std::string& text, const std::string& font, float fontSize, float wrapWidth);
// `size`: the area in which the text is aligned, in points.
Ptr<TextPicture> paintText(const std::string& text, const TextStyle& style, const Size& size,
                           float pixelsPerPoint);
