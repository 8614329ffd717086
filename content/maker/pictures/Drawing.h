// Shapes, texts and emoji, drawn in points with a cairo pen.
#pragma once

#include <string>

#include "Picture.h"

void setColour(cairo_t* pen, const Colour& colour);
void fillShape(cairo_t* pen, const Colour& colour);  // this and the next three clear the current path
void fillShapeDown(cairo_t* pen, const Colour& top, const Colour& bottom, const Box& box);
void strokeShape(cairo_t* pen, const Colour& colour, double width);
void paintShape(cairo_t* pen, const Colour& fill, const Colour& edge, double width);

void roundBox(cairo_t* pen, const Box& box, double radius);  // adds to the path
void ellipse(cairo_t* pen, const Box& box);                  // adds to the path
void diamond(cairo_t* pen, const Box& box);                  // adds to the path
void star(cairo_t* pen, const Box& box, int points, double waist);

// Draws the soft dark ellipse below a standing thing.
void groundShadow(cairo_t* pen, const Box& thing);

struct TextLook {
  double size = 20;
  Colour fill{1, 1, 1};
  Colour outline{};
  double outlineWidth = 0;  // 0: no outline
  double depth = 0;         // height of the dark sides below the letters
  const char* family = "Noto Sans";
  bool bold = true;
};
Size textSize(const std::string& text, const TextLook& look);
// Draws a text in the middle of the box, smaller if it would not fit.
void drawText(cairo_t* pen, const std::string& text, const Box& box, TextLook look);
// Draws a text with its left end and its base line at a point.
void drawTextAt(cairo_t* pen, const std::string& text, double x, double baseline, const TextLook& look);

enum class Tint { None, Grey, Silhouette };
// Draws an emoji as large as the box allows, on its lower edge or in its middle. Returns the covered area.
Box drawEmoji(cairo_t* pen, const std::string& emoji, const Box& box, bool standing, Tint tint = Tint::None,
              const Colour& silhouette = {});
