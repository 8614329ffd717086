#include <algorithm>
#include <cmath>

#include "Words.h"

namespace {

void tile(Layer& layer) {
  Colour fill = layer.colourAt(0, "floor");
  Box box = layer.box.inset(0.75);
  double height = std::min(box.height, box.width / 2);
  box = {box.midX() - height, box.midY() - height / 2, height * 2, height};
  diamond(layer.pen, box);
  fillShape(layer.pen, fill);
  if (layer.has("plain")) return;
  diamond(layer.pen, box);
  strokeShape(layer.pen, fill.darker(0.18), 1.5);
}

// A path along the two sides of a floor that are nearest to the viewer. It turns within `bend` of the corner.
void lane(Layer& layer) {
  const Box& box = layer.box;
  const double deep = layer.number("deep", 20), rise = box.width / 4, bend = layer.number("bend", 0);
  auto edge = [&](double lowest, double start) {  // `start` is -1 for the left end, 1 for the right one
    const double x = box.midX(), end = start * box.width / 2, turn = start * bend;
    cairo_line_to(layer.pen, x + end, lowest - rise);
    cairo_line_to(layer.pen, x + turn, lowest - bend / 2);
    cairo_curve_to(layer.pen, x + turn / 3, lowest - bend / 6, x - turn / 3, lowest - bend / 6, x - turn,
                   lowest - bend / 2);
    cairo_line_to(layer.pen, x - end, lowest - rise);
  };
  edge(box.bottom() - deep, -1);
  edge(box.bottom(), 1);
  cairo_close_path(layer.pen);
  fillShape(layer.pen, layer.colourAt(0, "floor"));
}

// Bushes along the two sides of a floor that are nearest to the viewer, lower towards both ends. `row` is for
// a hedge made of several pictures: so many bushes of one size, from the corner to the left.
void hedge(Layer& layer) {
  const Colour leaf = layer.colourAt(0, "leaf");
  const Colour blossoms[] = {colour("pink"), kWhite, colour("gold")};
  const double tall = layer.number("tall", 16), every = tall * .62, half = layer.box.width / 2;
  const int row = int(layer.number("row", 0));
  cairo_t* pen = layer.pen;
  auto bush = [&](double away, int i) {
    const double x = layer.box.midX() + away, y = layer.box.bottom() - std::abs(away) / 2;
    const double wide = row ? tall : tall * std::min(1., .5 + (half - std::abs(away)) / tall * .25);
    const double high = wide * (i % 3 ? 1 : 1.12);
    ellipse(pen, {x - wide * .62, y - wide * .2, wide * 1.3, wide * .36});
    fillShape(pen, kInk.faded(.16));
    ellipse(pen, {x - wide * .55, y - high, wide * 1.1, high});
    fillShapeDown(pen, leaf.lighter(.26), leaf.darker(.2), {x, y - high, 1, high});
    ellipse(pen, {x - wide * .3, y - high * .94, wide * .5, high * .3});
    fillShape(pen, leaf.lighter(.42).faded(.7));
    if (i % 2) return;
    const double size = wide * .17, at = y - high * (i % 4 ? .46 : .66);
    for (int petal = 0; petal < 5; petal++) {
      const double turn = petal * 2 * M_PI / 5;
      ellipse(pen, {x + std::cos(turn) * size * .8 - size * .6, at + std::sin(turn) * size * .8 - size * .6,
                    size * 1.2, size * 1.2});
      fillShape(pen, blossoms[i / 2 % 3]);
    }
    ellipse(pen, {x - size * .5, at - size * .5, size, size});
    fillShape(pen, colour("orange"));
  };
  for (int i = row ? row - 1 : int(half / every); i > 0; i--) {
    bush(-i * every, i);
    if (!row) bush(i * every, i + 1);
  }
  bush(0, 0);
}

// Makes all layers that are already painted fade out towards the lower edge of the box.
void fade(Layer& layer) {
  const Box& box = layer.box;
  cairo_pattern_t* thinner = cairo_pattern_create_linear(0, box.y, 0, box.bottom());
  cairo_pattern_add_color_stop_rgba(thinner, 0, 0, 0, 0, 0);
  cairo_pattern_add_color_stop_rgba(thinner, 1, 0, 0, 0, 1);
  cairo_set_operator(layer.pen, CAIRO_OPERATOR_DEST_OUT);
  cairo_set_source(layer.pen, thinner);
  cairo_paint(layer.pen);
  cairo_pattern_destroy(thinner);
}

void tiles(Layer& layer) {
  int rows = int(layer.number("rows", 8));
  Colour shades[] = {layer.colourAt(0, "floor"), layer.colourAt(1, "floor2")};
  Box box = layer.box;
  double wide = box.width / rows, high = box.height / rows;
  for (int i = 0; i < rows; i++) {
    for (int k = 0; k < rows; k++) {
      diamond(layer.pen, {box.midX() + (i - k - 1) * wide / 2, box.y + (i + k) * high / 2, wide, high});
      paintShape(layer.pen, shades[(i + k) % 2], shades[1].darker(0.08), 1);
    }
  }
}

void crate(Layer& layer) {
  Colour body = layer.colourAt(0, "wood");
  Colour top = layer.colourOf("top", "floor");
  cairo_t* pen = layer.pen;
  Box box = layer.box.inset(kLine / 2);
  double roof = std::min(box.width / 2, box.height * 0.8);
  double sides = std::min(box.height - roof, box.width * layer.number("tall", 0.36));
  double y = box.bottom() - sides - roof;
  Box lid{box.x, y, box.width, roof};
  groundShadow(pen, {box.x - 1, box.y, box.width + 2, box.height});
  auto side = [&](double outer, const Colour& shade) {
    cairo_move_to(pen, outer, lid.midY());
    cairo_line_to(pen, lid.midX(), lid.bottom());
    cairo_line_to(pen, lid.midX(), lid.bottom() + sides);
    cairo_line_to(pen, outer, lid.midY() + sides);
    cairo_close_path(pen);
    paintShape(pen, shade, kInk, kLine);
  };
  side(lid.x, body);
  side(lid.right(), body.darker(0.25));
  diamond(pen, lid);
  paintShape(pen, top, kInk, kLine);
  layer.inside = {box.x + box.width * 0.2, std::max(0.0, lid.midY() - box.width * 0.56), box.width * 0.6,
                  box.width * 0.6};
}

// Glazed tiles on a wall.
void glazed(Layer& layer) {
  const Box& box = layer.box;
  const Colour tile = layer.colourAt(0, "white"), joint = layer.colourAt(1, "sky");
  const int across = std::max(1, int(std::lround(box.width / layer.number("wide", 30))));
  const int down = std::max(1, int(std::lround(box.height / layer.number("high", 22))));
  const double wide = box.width / across, high = box.height / down;
  cairo_rectangle(layer.pen, box.x, box.y, box.width, box.height);
  fillShape(layer.pen, joint);
  for (int i = 0; i < across * down; i++) {
    const Box one{box.x + i % across * wide + 1, box.y + i / across * high + 1, wide - 2, high - 2};
    roundBox(layer.pen, one, 2);
    fillShapeDown(layer.pen, tile, tile.mixed(joint, (i * 7 + i / across * 3) % 5 ? .12 : .34), one);
  }
}

void sky(Layer& layer) {
  cairo_rectangle(layer.pen, layer.box.x, layer.box.y, layer.box.width, layer.box.height);
  fillShapeDown(layer.pen, layer.colourAt(0, "sky"), layer.colourAt(1, "paper"), layer.box);
}

void hill(Layer& layer) {
  Box box = layer.box;
  Colour grass = layer.colourAt(0, "grass");
  cairo_move_to(layer.pen, box.x, box.bottom());
  cairo_line_to(layer.pen, box.x, box.y + box.height * 0.35);
  cairo_curve_to(layer.pen, box.x + box.width * 0.25, box.y - box.height * 0.1, box.x + box.width * 0.4,
                 box.y - box.height * 0.05, box.x + box.width * 0.6, box.y + box.height * 0.2);
  cairo_curve_to(layer.pen, box.x + box.width * 0.75, box.y + box.height * 0.38, box.x + box.width * 0.9,
                 box.y + box.height * 0.3, box.right(), box.y + box.height * 0.12);
  cairo_line_to(layer.pen, box.right(), box.bottom());
  cairo_close_path(layer.pen);
  fillShapeDown(layer.pen, grass.lighter(0.1), grass.darker(0.12), box);
}

void cloud(Layer& layer) {
  const double high = std::min(layer.box.height, layer.box.width * .46),
               wide = std::min(layer.box.width, high * 2.2);
  const Box b{layer.box.midX() - wide / 2, layer.box.midY() - high / 2, wide, high};
  const Colour light = layer.colourAt(0, "white");
  const Colour belly =
      layer.options.count("belly") ? layer.colourOf("belly", "white") : light.mixed(colour("#8fadc6"), .5);
  const double line = layer.number("line", 0);
  struct Puff {
    double x, y, radius;  // as shares of the cloud's height; 0, 0 is the middle of its lower edge
  };
  constexpr Puff kPuffs[] = {
      {-.78, .27, .27}, {-.38, .46, .4}, {.16, .56, .44}, {.58, .38, .34}, {.84, .22, .22}};
  auto outline = [&] {
    for (const Puff& puff : kPuffs) {
      const double r = puff.radius * high;
      ellipse(layer.pen, {b.midX() + puff.x * high - r, b.bottom() - puff.y * high - r, 2 * r, 2 * r});
    }
    roundBox(layer.pen, {b.midX() - .8 * high, b.bottom() - .4 * high, 1.62 * high, .4 * high}, .2 * high);
  };
  cairo_push_group(layer.pen);
  if (line > 0) {
    outline();
    strokeShape(layer.pen, kInk, 2 * line);
  }
  outline();
  fillShapeDown(layer.pen, light, belly, {b.x, b.y + high * .45, wide, high * .55});
  cairo_pop_group_to_source(layer.pen);
  cairo_paint_with_alpha(layer.pen, .95);
}

void waves(Layer& layer) {
  Box box = layer.box;
  double wide = layer.number("wide", 60);
  int row = 0;
  for (double y = box.y + wide * 0.4; y < box.bottom(); y += wide * 0.8, row++) {
    for (double x = box.x + (row % 2) * wide * 0.9; x < box.right(); x += wide * 1.8) {
      cairo_new_sub_path(layer.pen);
      cairo_arc(layer.pen, x, y, wide / 4, M_PI * 0.15, M_PI * 0.85);
      cairo_new_sub_path(layer.pen);
      cairo_arc(layer.pen, x + wide * 0.45, y, wide / 4, M_PI * 0.15, M_PI * 0.85);
    }
  }
  strokeShape(layer.pen, layer.colourAt(0, "white"), wide * 0.06);
}

void planks(Layer& layer) {
  cairo_t* pen = layer.pen;
  const Box& box = layer.box;
  Colour wood = layer.colourAt(0, "wood");
  int rows = int(layer.number("rows", 5));
  double tall = box.height / rows;
  for (int row = 0; row < rows; row++) {
    Box board{box.x, box.y + row * tall, box.width, tall};
    cairo_rectangle(pen, board.x, board.y, board.width, board.height);
    Colour shade = row % 2 ? wood : wood.lighter(0.05);
    fillShapeDown(pen, shade.lighter(0.06), shade.darker(0.08), board);
    for (double x = box.x + tall * (2 + 3.3 * (row * 2 % 5)); x < box.right(); x += tall * 9) {
      cairo_move_to(pen, x, board.y);
      cairo_line_to(pen, x, board.bottom());
    }
    cairo_move_to(pen, board.x, board.bottom());
    cairo_line_to(pen, board.right(), board.bottom());
    strokeShape(pen, kInk.faded(0.4), 1.6);
    for (double x = box.x + tall * (1 + row * 2 % 3); x < box.right(); x += tall * 5) {  // the wood's grain
      cairo_move_to(pen, x, board.y + tall * 0.4);
      cairo_line_to(pen, x + tall * 1.5, board.y + tall * 0.4);
      cairo_move_to(pen, x + tall * 0.6, board.y + tall * 0.66);
      cairo_line_to(pen, x + tall * 2.4, board.y + tall * 0.66);
    }
    strokeShape(pen, kInk.faded(0.12), 1.4);
  }
}

// Draws things side by side. With box=COLOUR, each becomes a heap of such things in a box of this colour.
void shelf(Layer& layer) {
  cairo_t* pen = layer.pen;
  const Box& box = layer.box;
  bool boxed = layer.options.count("box") > 0;
  double step = box.width / double(std::max<size_t>(layer.words.size(), 1)), tall = box.height;
  for (size_t i = 0; i < layer.words.size(); i++) {
    const std::string& thing = layer.words[i];
    double left = box.x + double(i) * step;
    if (!boxed) {
      Box place{left, box.y, step, tall};
      groundShadow(pen, drawEmoji(pen, thing, place, true, Tint::Silhouette, kInk.faded(0)));
      drawEmoji(pen, thing, place, true);
      continue;
    }
    Box front{left + step * 0.05, box.bottom() - tall * 0.46, step * 0.9, tall * 0.46};
    double size = std::min(front.width / 2.6, tall * 0.56);
    for (int k = 0; k < 5; k++) {
      bool behind = k < 2;
      double x = front.midX() + (behind ? k - 0.5 : k - 3) * size * 0.82;
      double y = front.y - size * (behind ? 0.5 : 0.16);
      drawEmoji(pen, thing, {x - size / 2, y - size / 2, size, size}, false);
    }
    Colour wood = layer.colourOf("box", "wood");
    roundBox(pen, front, 3);
    fillShapeDown(pen, wood.lighter(0.18), wood, front);
    cairo_move_to(pen, front.x, front.midY());
    cairo_line_to(pen, front.right(), front.midY());
    strokeShape(pen, kInk.faded(0.45), 1.6);
    roundBox(pen, front, 3);
    strokeShape(pen, kInk, 2);
  }
}

void roof(Layer& layer) {
  cairo_t* pen = layer.pen;
  Box box = layer.box.inset(kLine / 2);
  Colour shingle = layer.colourAt(0, "brick");
  double slope = box.width * layer.number("slope", 0.12);
  auto shape = [&] {
    cairo_move_to(pen, box.x + slope, box.y);
    cairo_line_to(pen, box.right() - slope, box.y);
    cairo_line_to(pen, box.right(), box.bottom());
    cairo_line_to(pen, box.x, box.bottom());
    cairo_close_path(pen);
  };
  shape();
  fillShapeDown(pen, shingle.lighter(0.15), shingle.darker(0.1), box);
  cairo_save(pen);
  shape();
  cairo_clip(pen);
  int rows = std::max(2, int(box.height / 12));
  double tall = box.height / rows;
  for (int row = 0; row < rows; row++) {
    for (double x = box.x - (row % 2) * tall * 0.8; x < box.right(); x += tall * 1.6) {
      cairo_new_sub_path(pen);
      cairo_arc(pen, x + tall * 0.8, box.y + row * tall + tall * 0.35, tall * 0.8, 0.2, M_PI - 0.2);
    }
  }
  strokeShape(pen, kInk.faded(0.28), 1.5);
  cairo_restore(pen);
  shape();
  strokeShape(pen, kInk, kLine);
}

void awning(Layer& layer) {
  cairo_t* pen = layer.pen;
  Box box = layer.box.inset(kLine / 2);
  int stripes = int(layer.number("stripes", 9));
  double wide = box.width / stripes, hem = std::min(wide / 2, box.height * 0.4);
  for (int i = 0; i < stripes; i++) {
    Colour cloth = i % 2 ? colour("white") : layer.colourAt(0, "spend");
    double left = box.x + i * wide, middle = box.bottom() - hem;
    double squeeze = (left + wide / 2 - box.midX()) * 0.06;
    cairo_move_to(pen, left - squeeze, box.y);
    cairo_line_to(pen, left + wide - squeeze, box.y);
    cairo_line_to(pen, left + wide, middle);
    cairo_arc(pen, left + wide / 2, middle, wide / 2, 0, M_PI);
    cairo_close_path(pen);
    paintShape(pen, cloth, kInk, 2);
  }
  const double slant = (box.width - wide) * 0.03;
  cairo_rectangle(pen, box.x + slant, box.y, box.width - 2 * slant, box.height * 0.2);
  fillShape(pen, kWhite.faded(0.25));
}

void window(Layer& layer) {
  cairo_t* pen = layer.pen;
  Box box = layer.box.inset(kLine / 2);
  Colour light = layer.colourAt(0, "sky");
  roundBox(pen, box, layer.number("r", 4));
  fillShapeDown(pen, light.lighter(0.35), light, box);
  cairo_save(pen);
  roundBox(pen, box, layer.number("r", 4));
  cairo_clip(pen);
  cairo_move_to(pen, box.x + box.width * 0.1, box.bottom());
  cairo_line_to(pen, box.x + box.width * 0.6, box.y);
  strokeShape(pen, kWhite.faded(0.45), box.width * 0.14);
  cairo_restore(pen);
  Colour frame = layer.colourOf("frame", "white");
  for (bool rim : {true, false}) {
    cairo_move_to(pen, box.midX(), box.y);
    cairo_line_to(pen, box.midX(), box.bottom());
    cairo_move_to(pen, box.x, box.midY());
    cairo_line_to(pen, box.right(), box.midY());
    roundBox(pen, box, layer.number("r", 4));
    strokeShape(pen, rim ? kInk : frame, rim ? 6 : 3);
  }
}

void field(Layer& layer) {
  cairo_t* pen = layer.pen;
  Box box = layer.box;
  double height = std::min(box.height, box.width / 2);
  Box bed{box.x, box.bottom() - height, box.width, height};
  const double line = layer.number("line", 2);  // 0 for a flat bed
  if (line > 0) {
    diamond(pen, bed.moved(0, 5));
    fillShape(pen, colour("soil").darker(0.35));
  }
  diamond(pen, bed);
  paintShape(pen, layer.colourOf("soil", "soil"), kInk, line);
  int rows = int(layer.number("rows", 3));
  double side = bed.width / rows * layer.number("tall", 0.62);
  for (int sum = 0; sum <= 2 * (rows - 1); sum++) {
    for (int i = std::max(0, sum - rows + 1); i <= std::min(sum, rows - 1); i++) {
      double x = bed.midX() + (2 * i - sum) * bed.width / 2 / rows;
      double y = bed.y + (sum + 1) * bed.height / 2 / rows;
      drawEmoji(pen, layer.word(0), {x - side / 2, y - side * 0.85, side, side}, true);
    }
  }
}

constexpr NamedWord kWords[] = {
    {"tile", tile},     {"tiles", tiles}, {"lane", lane},     {"hedge", hedge},   {"fade", fade},
    {"crate", crate},   {"sky", sky},     {"glazed", glazed}, {"hill", hill},     {"cloud", cloud},
    {"waves", waves},   {"roof", roof},   {"awning", awning}, {"window", window}, {"field", field},
    {"planks", planks}, {"shelf", shelf},
};

}  // namespace

std::span<const NamedWord> worldWords() { return kWords; }
