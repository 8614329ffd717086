// Furniture and buildings made of boxes, roofs and upright pictures, on a floor of square tiles seen from the
// corner. A scene can be turned by quarter turns; nearer parts cover farther ones.
#pragma once

#include <string>
#include <vector>

#include "Picture.h"

struct IsoPoint {
  double x = 0, y = 0, up = 0;  // in tile sides; x runs down to the right, y down to the left
};

struct IsoPart {
  enum Kind { Block, Disc, Roof, Lean, Standing } kind = Block;
  IsoPoint from, to;  // a Standing picture is in the middle between them, as wide as `size`
  Colour side, top;
  bool ridgeAlongX = true;  // for a Roof; a Lean is a cloth that always slopes down to the right
  std::string emoji;
  bool shadow = false;
  double size = 1;
  double line = 2;     // 0: no outline
  double shade = .22;  // how much darker the right side of a block is
};

class IsoScene {
 public:
  // The size of the floor in tiles; `direction` counts quarter turns.
  void setGround(Size tiles, int direction);
  // Sets the width of a tile; 0: the width given to `paint`. `rise` stretches all heights.
  void setScale(double tileWidth, double rise) {
    tileWidth_ = tileWidth;
    rise_ = rise;
  }
  // A joined scene has no outlines, since its surface continues in the neighbouring pictures.
  void setJoined(bool joined) { joined_ = joined; }
  void add(IsoPart part);
  bool isEmpty() const { return parts_.empty(); }

  // Without a tile width, paints the scene as large as the box allows, on its lower edge. Otherwise paints it
  // in that scale, with the ground centred from left to right and its front corner on the lower edge.
  void paint(cairo_t* pen, const Box& box, double tileWidth, bool grey);

 private:
  IsoPoint turned(IsoPoint point) const;
  Box extent() const;

  Size tiles_{1, 1};
  int direction_ = 0;
  double tileWidth_ = 0;
  double rise_ = 1;
  bool joined_ = false;
  std::vector<IsoPart> parts_;
};
