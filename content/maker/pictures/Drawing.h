// Shapes, texts and emoji, drawn with a cairo pen.
#pragma once

#include <string>

#include "Picture.h"

void setColour(cairo_t* pen, const Colour& colour);
// The next four functions paint the current path and clear it.
void fillShape(cairo_t* pen, const Colour& colour);
void fillShapeDown(cairo_t* pen, const Colour& top, const Colour& bottom, const Box& box);
void strokeShape(cairo_t* pen, const Colour& colour, double width);
void paintShape(cairo_t* pen, const Colour& fill, const Colour& edge, double width);

// The next four functions only add a shape to the current path.
void roundBox(cairo_t* pen, const Box& box, double radius);
void ellipse(cairo_t* pen, const Box& box);
void diamond(cairo_t* pen, const Box& box);
void star(cairo_t* pen, const Box& box, int points, double waist);

void groundShadow(cairo_t* pen, const Box& thing);
void softShadow(cairo_t* pen, const Box& box);  // fills the box

struct TextLook {
  double size = 20;
  Colour fill{1, 1, 1};
  Colour outline{};
  double outlineWidth = 0;  // 0: no outline
  double depth = 0;         // height of the dark sides that make the letters look thick; 0: flat letters
  const char* family = "Noto Sans";
  bool bold = true;
};
Size textSize(const std::string& text, const TextLook& look);
// Draws a text in the middle of the box, with smaller letters if the text is too wide.
void drawText(cairo_t* pen, const std::string& text, const Box& box, TextLook look);
// `x` is the left end of the text.
void drawTextAt(cairo_t* pen, const std::string& text, double x, double baseline, const TextLook& look);

enum class Tint { None, Grey, Silhouette };
// Draws an emoji as large as the box allows: on the lower edge of the box if `standing`, else in the middle.
// Returns the covered area.
Box drawEmoji(cairo_t* pen, const std::string& emoji, const Box& box, bool standing, Tint tint = Tint::None,
              const Colour& silhouette = {});
void outlineEmoji(cairo_t* pen, const std::string& emoji, const Box& box, bool standing, double width,
                  const Colour& rim);
