// Furniture and buildings made of boxes, roofs and upright pictures, on a floor of square tiles seen from the
// corner. Set the ground and the scale before you add parts.
#pragma once

#include <string>
#include <vector>

#include "Picture.h"

struct IsoPoint {
  double x = 0, y = 0, up = 0;  // in tile sides; x runs down to the right, y down to the left
};

struct IsoPart {
  // A Lean is a cloth that slopes down to the right.
  enum Kind { Block, Disc, Roof, Lean, Standing } kind = Block;
  IsoPoint from, to;  // opposite corners; a Standing picture stands between them
  Colour side, top;
  bool ridgeAlongX = true;  // only for a Roof
  std::string emoji;
  bool shadow = false;
  double size = 1;     // greatest width and height of a Standing picture, in tile widths
  double line = 2;     // the width of the outline, in points; 0: none
  double shade = .22;  // how much darker than `side` the shaded side is
};

class IsoScene {
 public:
  // Sets the ground's size in tiles. The ground is turned by `direction` quarter turns, with all parts that
  // are added later.
  void setGround(Size tiles, int direction);
  void setScale(double tileWidth, double heightFactor) {
    tileWidth_ = tileWidth;
    heightFactor_ = heightFactor;
  }
  // Makes all outlines thinner (below 1), or leaves them out (0).
  void setOutlines(double factor) { outlines_ = factor; }
  void setShadow(bool shadow) { shadow_ = shadow; }
  void add(IsoPart part);
  bool isEmpty() const { return parts_.empty(); }

  // Paints the scene on the lower edge of the box, and removes all parts.
  void paint(cairo_t* pen, const Box& box, bool grey);

 private:
  IsoPoint turned(IsoPoint point) const;
  Box extent() const;

  Size tiles_{1, 1};
  int direction_ = 0;
  double tileWidth_ = 0;  // points; 0: as large as fits
  double heightFactor_ = 1;
  double outlines_ = 1;
  bool shadow_ = false;
  std::vector<IsoPart> parts_;
};
