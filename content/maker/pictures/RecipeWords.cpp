#include <algorithm>
#include <cmath>

#include "Drawing.h"
#include "Recipe.h"

namespace {

const Colour kInk = colour("ink");
const Colour kWhite = colour("white");
constexpr double kLine = 2.5;  // of an outline

// ---- Surfaces: the layers above them stand in the room they leave inside ----

using Shape = void (*)(cairo_t*, const Box&, double radius);

void roundShape(cairo_t* pen, const Box& box, double radius) { roundBox(pen, box, radius); }
void ovalShape(cairo_t* pen, const Box& box, double) { ellipse(pen, box); }

// A key that can be pressed: a face on a darker rim, a pale streak on its upper third.
void paintKey(Layer& layer, Shape shape, double radius) {
  bool pressed = layer.look.press == Press::Pressed;
  Colour face = layer.look.press == Press::Disabled ? colour("later") : layer.colourAt(0, "go");
  if (pressed) face = face.darker(0.08);
  double rim = layer.has("flat") ? 0 : std::min(4.0, layer.box.height * 0.09);
  double depth = pressed ? std::min(2.0, rim) : 0;
  Box whole = layer.box.inset(kLine / 2);
  whole.y += depth, whole.height -= depth;
  Box top = whole;
  top.height -= rim - depth;

  cairo_t* pen = layer.pen;
  shape(pen, whole, radius);
  fillShape(pen, face.darker(0.25));
  cairo_save(pen);
  shape(pen, whole, radius);
  cairo_clip(pen);
  shape(pen, top, radius);
  fillShapeDown(pen, face.lighter(pressed ? 0 : 0.14), face, top);
  if (!pressed) {
    Box streak{top.x + top.width * 0.04 + 3, top.y + 3, top.width * 0.92 - 6, top.height * 0.36};
    shape(pen, streak, radius * 0.7);
    fillShape(pen, kWhite.faded(0.36));
  }
  cairo_restore(pen);
  shape(pen, whole, radius);
  strokeShape(pen, kInk, kLine);
  layer.inside = top.moved(0, -depth).inset(3);
  layer.sunk = depth;
}

void button(Layer& layer) { paintKey(layer, roundShape, layer.number("r", 12)); }
void roundButton(Layer& layer) { paintKey(layer, ovalShape, 0); }

// A quiet surface: colour, edge, corner.
void paintPlate(Layer& layer, const Colour& fill, const Colour& edge, double radius, double line) {
  Box box = layer.box.inset(line / 2);
  roundBox(layer.pen, box, radius);
  fillShapeDown(layer.pen, fill.lighter(layer.has("flat") ? 0 : 0.12), fill, box);
  if (line > 0) {
    roundBox(layer.pen, box, radius);
    strokeShape(layer.pen, edge, line);
  }
  layer.inside = layer.box.inset(line + 2);
}

void plate(Layer& layer) {
  paintPlate(layer, layer.colourAt(0, "card"), layer.colourOf("edge", "edge"), layer.number("r", 14),
             layer.number("line", kLine));
}

// Only the edge of a plate: what lies below shows through.
void outline(Layer& layer) {
  double line = layer.number("line", kLine);
  roundBox(layer.pen, layer.box.inset(line / 2), layer.number("r", 14));
  strokeShape(layer.pen, layer.colourAt(0, "edge"), line);
  layer.inside = layer.box.inset(line + 2);
}

void pill(Layer& layer) {
  paintPlate(layer, layer.colourAt(0, "paper"), layer.colourOf("edge", "ink"), 1000,
             layer.number("line", kLine));
}

// A window: a wooden frame round a sheet of paper; head= leaves wood for a title.
void panel(Layer& layer) {
  Colour wood = layer.colourOf("frame", "wood");
  double radius = layer.number("r", 22), rim = layer.number("rim", 9), head = layer.number("head", 0);
  cairo_t* pen = layer.pen;
  Box whole = layer.box.inset(1.5);
  roundBox(pen, whole, radius);
  fillShape(pen, wood.darker(0.3));
  Box front = whole;
  front.height -= 4;
  roundBox(pen, front, radius);
  fillShapeDown(pen, wood.lighter(0.12), wood, front);
  roundBox(pen, {front.x + 6, front.y + 3.5, front.width - 12, 4}, 2);
  fillShape(pen, kWhite.faded(0.28));
  roundBox(pen, whole, radius);
  strokeShape(pen, kInk, 3);
  Box sheet = front.inset(rim);
  if (head > 0) sheet.y += head - rim, sheet.height -= head - rim;
  double inner = std::max(6.0, radius - rim * 0.8);
  roundBox(pen, sheet, inner);
  fillShape(pen, layer.colourAt(0, "paper"));
  roundBox(pen, {sheet.x + 1, sheet.y + 1, sheet.width - 2, 3}, 1.5);
  fillShape(pen, kInk.faded(0.08));
  roundBox(pen, sheet, inner);
  strokeShape(pen, wood.darker(0.35), 2);
  layer.inside = sheet.inset(4);
}

// A bar with folded ends that carries a title.
void ribbon(Layer& layer) {
  Colour cloth = layer.colourAt(0, "spend");
  cairo_t* pen = layer.pen;
  Box box = layer.box.inset(kLine / 2);
  double fold = std::min(box.height * 0.55, box.width * 0.12), drop = box.height * 0.16;
  for (double side : {-1.0, 1.0}) {
    double outer = side < 0 ? box.x : box.right();
    cairo_move_to(pen, outer, box.y + drop);
    cairo_line_to(pen, outer - side * fold * 1.7, box.y + drop);
    cairo_line_to(pen, outer - side * fold * 1.7, box.bottom());
    cairo_line_to(pen, outer, box.bottom());
    cairo_line_to(pen, outer - side * fold * 0.5, box.midY() + drop / 2);
    cairo_close_path(pen);
    setColour(pen, cloth.darker(0.22));
    cairo_fill_preserve(pen);
    strokeShape(pen, kInk, kLine);
  }
  Box front{box.x + fold, box.y, box.width - 2 * fold, box.height - drop};
  roundBox(pen, front, 5);
  fillShapeDown(pen, cloth.lighter(0.16), cloth, front);
  roundBox(pen, {front.x + 5, front.y + 3.5, front.width - 10, front.height * 0.28}, 4);
  fillShape(pen, kWhite.faded(0.25));
  roundBox(pen, front, 5);
  strokeShape(pen, kInk, kLine);
  layer.inside = front.inset(3);
}

// What somebody says or needs; tail= names the side of its tip.
void balloon(Layer& layer) {
  std::string side = layer.options.count("tail") ? layer.options["tail"] : "down";
  double tip = layer.number("tip", std::min(layer.box.width, layer.box.height) * 0.18);
  double radius = layer.number("r", 14);
  Box body = layer.box.inset(kLine);
  double foot = layer.number("foot", 0.5);  // where along its side the tip grows out
  double tipX = body.x + body.width * foot, tipY = body.y + body.height * foot;
  if (side == "down") body.height -= tip, tipY = body.bottom() + tip;
  if (side == "up") body.y += tip, body.height -= tip, tipY = body.y - tip;
  if (side == "left") body.x += tip, body.width -= tip, tipX = body.x - tip;
  if (side == "right") body.width -= tip, tipX = body.right() + tip;
  cairo_t* pen = layer.pen;
  bool upright = side == "down" || side == "up";
  auto tail = [&] {
    double footX = upright ? tipX : side == "left" ? body.x : body.right();
    double footY = !upright ? tipY : side == "up" ? body.y : body.bottom();
    double dx = upright ? tip * 0.75 : 0, dy = upright ? 0 : tip * 0.75;
    cairo_move_to(pen, footX - dx, footY - dy);
    cairo_line_to(pen, tipX, tipY);
    cairo_line_to(pen, footX + dx, footY + dy);
  };
  Colour fill = layer.colourAt(0, "white");
  roundBox(pen, body, radius);
  tail();
  strokeShape(pen, kInk, kLine * 2);
  roundBox(pen, body, radius);
  fillShape(pen, fill);
  tail();
  fillShape(pen, fill);
  layer.inside = body.inset(5);
}

// The hollow a gauge or a slider runs in, and what fills it.
void groove(Layer& layer) {
  Colour base = layer.colourAt(0, "darkwood");
  Box box = layer.box.inset(1);
  double radius = layer.number("r", 1000);
  roundBox(layer.pen, box, radius);
  fillShapeDown(layer.pen, base.darker(0.35), base, box);
  roundBox(layer.pen, box, radius);
  strokeShape(layer.pen, kInk, 2);
  layer.inside = box.inset(2);
}

void gauge(Layer& layer) {
  Colour base = layer.colourAt(0, "go");
  double radius = layer.number("r", 1000);
  roundBox(layer.pen, layer.box, radius);
  fillShapeDown(layer.pen, base.lighter(0.18), base.darker(0.06), layer.box);
  Box streak = layer.box;
  streak.x += 2, streak.width -= 4, streak.y += layer.box.height * 0.16, streak.height *= 0.28;
  roundBox(layer.pen, streak, radius);
  fillShape(layer.pen, kWhite.faded(0.45));
}

void checkBox(Layer& layer) {
  Box box = layer.box.inset(2);
  bool on = layer.has("on");
  roundBox(layer.pen, box, 8);
  fillShapeDown(layer.pen, colour("paper").darker(0.06), colour("paper"), box);
  roundBox(layer.pen, box, 8);
  strokeShape(layer.pen, kInk, kLine);
  if (!on) return;
  Box mark = box.inset(box.width * 0.2);
  for (double width : {box.width * 0.28, box.width * 0.17}) {
    cairo_move_to(layer.pen, mark.x, mark.y + mark.height * 0.55);
    cairo_line_to(layer.pen, mark.x + mark.width * 0.38, mark.bottom() - mark.height * 0.05);
    cairo_line_to(layer.pen, mark.right() + 1, mark.y);
    strokeShape(layer.pen, width > box.width * 0.2 ? kInk : colour("go").lighter(0.1), width);
  }
}

// ---- Things ----

void emoji(Layer& layer) {
  Tint tint = layer.look.press == Press::Disabled || layer.has("grey") ? Tint::Grey : Tint::None;
  std::string what = layer.word(0);
  Box box = layer.box;
  bool stands = layer.has("shadow");
  double outline = layer.number("outline", 0);
  if (stands) box.height -= box.height * 0.06;
  box = box.inset(outline);
  if (stands) {
    // Measured on a clear silhouette, so that the shadow lies below the thing.
    groundShadow(layer.pen, drawEmoji(layer.pen, what, box, true, Tint::Silhouette, kInk.faded(0)));
  }
  if (outline > 0) {
    Colour rim = layer.colourOf("rim", "white");
    for (int i = 0; i < 24; i++) {
      double angle = i * M_PI / 12;
      drawEmoji(layer.pen, what, box.moved(std::cos(angle) * outline, std::sin(angle) * outline), stands,
                Tint::Silhouette, rim);
    }
  }
  Box covered = drawEmoji(layer.pen, what, box, stands, tint);
  bool isPicture = !what.empty() && (what[0] & 0x80);  // the font also has digits and letters
  if (!covered.width || !isPicture) layer.problem = "an emoji that the font lacks: '" + what + "'";
}

void text(Layer& layer) {
  TextLook look;
  look.size = layer.number("pt", std::min(28.0, layer.box.height * 0.6));
  look.fill = layer.colourAt(1, "white");
  look.outline = layer.colourOf("rim", "ink");
  bool dark = look.fill.red + look.fill.green + look.fill.blue < 1.2;
  look.outlineWidth = layer.number("line", dark ? 0 : std::max(1.2, look.size * 0.075));
  look.depth = layer.number("depth", 0);
  drawText(layer.pen, layer.word(0), layer.box, look);
}

// Simple marks, as lines in a unit square.
struct Mark {
  std::string_view name;
  std::vector<std::vector<Size>> lines;
};

const std::vector<Mark>& marks() {
  static const std::vector<Mark> all = {
      {"cross", {{{0, 0}, {1, 1}}, {{1, 0}, {0, 1}}}},
      {"check", {{{0, 0.55}, {0.36, 0.9}, {1, 0.12}}}},
      {"plus", {{{0.5, 0}, {0.5, 1}}, {{0, 0.5}, {1, 0.5}}}},
      {"minus", {{{0, 0.5}, {1, 0.5}}}},
      {"left", {{{0.72, 0}, {0.22, 0.5}, {0.72, 1}}}},
      {"right", {{{0.28, 0}, {0.78, 0.5}, {0.28, 1}}}},
      {"up", {{{0, 0.72}, {0.5, 0.22}, {1, 0.72}}}},
      {"down", {{{0, 0.28}, {0.5, 0.78}, {1, 0.28}}}},
      {"back", {{{0.4, 0.05}, {0, 0.45}, {0.4, 0.85}}, {{0, 0.45}, {1, 0.45}}}},
      {"menu", {{{0, 0.1}, {1, 0.1}}, {{0, 0.5}, {1, 0.5}}, {{0, 0.9}, {1, 0.9}}}},
      {"pause", {{{0.25, 0}, {0.25, 1}}, {{0.75, 0}, {0.75, 1}}}},
      {"play", {{{0.2, 0}, {0.95, 0.5}, {0.2, 1}, {0.2, 0}}}},
      {"pencil", {{{0, 1}, {0.12, 0.68}, {0.78, 0.02}, {0.98, 0.22}, {0.32, 0.88}, {0, 1}}}},
      {"lens",
       {{{0.62, 0.62}, {1, 1}},
        {{0.7, 0.36},
         {0.62, 0.58},
         {0.38, 0.7},
         {0.14, 0.6},
         {0.04, 0.36},
         {0.14, 0.12},
         {0.38, 0.02},
         {0.6, 0.12},
         {0.7, 0.36}}}},
  };
  return all;
}

void glyph(Layer& layer) {
  std::string name = layer.word(0);
  auto mark = std::find_if(marks().begin(), marks().end(), [&](const Mark& m) { return m.name == name; });
  if (mark == marks().end()) {
    layer.problem = "no glyph '" + name + "'";
    return;
  }
  double side = std::min(layer.box.width, layer.box.height) * layer.number("fill", 0.5);
  double left = layer.box.midX() - side / 2, top = layer.box.midY() - side / 2;
  double width = layer.number("line", side * 0.26);
  for (bool rim : {true, false}) {
    for (const auto& line : mark->lines) {
      for (const Size& point : line) {
        cairo_line_to(layer.pen, left + point.width * side, top + point.height * side);
      }
      strokeShape(layer.pen, rim ? kInk : layer.colourAt(1, "white"), rim ? width + 3.6 : width);
    }
  }
}

void starWord(Layer& layer) {
  Colour fill = layer.colourAt(0, "gold");
  Box box = layer.box.inset(kLine);
  int points = int(layer.number("points", 5));
  double waist = layer.number("waist", 0.52);
  star(layer.pen, box, points, waist);
  fillShapeDown(layer.pen, fill.lighter(0.25), fill.darker(0.06), box);
  star(layer.pen, box, points, waist);
  strokeShape(layer.pen, kInk, layer.number("line", kLine));
}

// Light that spreads from the middle.
void dot(Layer& layer) {
  Colour light = layer.colourAt(0, "white");
  Box box = layer.box;
  double radius = std::min(box.width, box.height) / 2;
  cairo_pattern_t* glow =
      cairo_pattern_create_radial(box.midX(), box.midY(), 0, box.midX(), box.midY(), radius);
  double core = layer.number("core", 0.15);
  cairo_pattern_add_color_stop_rgba(glow, core, light.red, light.green, light.blue, 1);
  cairo_pattern_add_color_stop_rgba(glow, core + (1 - core) * 0.45, light.red, light.green, light.blue, 0.35);
  cairo_pattern_add_color_stop_rgba(glow, 1, light.red, light.green, light.blue, 0);
  cairo_set_source(layer.pen, glow);
  cairo_paint(layer.pen);
  cairo_pattern_destroy(glow);
}

// A piece of a wheel with its picture; degrees run clockwise from the top.
void slice(Layer& layer) {
  Box box = layer.box;
  double radius = std::min(box.width, box.height) / 2;
  double from = layer.number("from", 0) * M_PI / 180 - M_PI / 2,
         to = layer.number("to", 45) * M_PI / 180 - M_PI / 2;
  cairo_move_to(layer.pen, box.midX(), box.midY());
  cairo_arc(layer.pen, box.midX(), box.midY(), radius, from, to);
  cairo_close_path(layer.pen);
  setColour(layer.pen, layer.colourAt(0, "gold"));
  cairo_fill_preserve(layer.pen);
  strokeShape(layer.pen, kInk, 2);
  double size = radius * 0.34, middle = (from + to) / 2;
  cairo_translate(layer.pen, box.midX() + std::cos(middle) * radius * 0.68,
                  box.midY() + std::sin(middle) * radius * 0.68);
  cairo_rotate(layer.pen, middle + M_PI / 2);
  if (!layer.word(1).empty()) drawEmoji(layer.pen, layer.word(1), {-size / 2, -size / 2, size, size}, false);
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

void rays(Layer& layer) {
  Box box = layer.box;
  double radius = std::min(box.width, box.height) / 2;
  Colour light = layer.colourAt(0, "gold");
  int count = int(layer.number("points", 12));
  cairo_pattern_t* fade =
      cairo_pattern_create_radial(box.midX(), box.midY(), 0, box.midX(), box.midY(), radius);
  cairo_pattern_add_color_stop_rgba(fade, 0.2, light.red, light.green, light.blue, 0.95);
  cairo_pattern_add_color_stop_rgba(fade, 1, light.red, light.green, light.blue, 0);
  for (int i = 0; i < count; i++) {
    double middle = 2 * M_PI * i / count, half = M_PI / count * 0.5;
    cairo_move_to(layer.pen, box.midX(), box.midY());
    cairo_arc(layer.pen, box.midX(), box.midY(), radius, middle - half, middle + half);
    cairo_close_path(layer.pen);
  }
  cairo_set_source(layer.pen, fade);
  cairo_fill(layer.pen);
  cairo_pattern_destroy(fade);
}

// Twelve beads, the leading one large and bright; step= turns it on by one bead.
void spinner(Layer& layer) {
  Box box = layer.box;
  Colour bead = layer.colourAt(0, "gold");
  double radius = std::min(box.width, box.height) / 2;
  int lead = int(layer.number("step", 0));
  for (int i = 0; i < 12; i++) {
    double angle = i * M_PI / 6 - M_PI / 2;
    double fresh = 1 - ((lead - i) % 12 + 12) % 12 / 12.0;
    double size = radius * (0.09 + 0.09 * fresh);
    double x = box.midX() + std::cos(angle) * radius * 0.78, y = box.midY() + std::sin(angle) * radius * 0.78;
    ellipse(layer.pen, {x - size, y - size, size * 2, size * 2});
    setColour(layer.pen, kWhite.mixed(bead, fresh).faded(0.25 + 0.75 * fresh));
    cairo_fill_preserve(layer.pen);
    strokeShape(layer.pen, kInk.faded(0.2 + 0.8 * fresh), 1.4);
  }
}

void circle(Layer& layer) {
  double line = layer.number("line", kLine);
  Box box = layer.box.inset(line / 2);
  Colour fill = layer.colourAt(0, "paper");
  ellipse(layer.pen, box);
  fillShapeDown(layer.pen, fill.lighter(layer.has("flat") ? 0 : 0.14), fill, box);
  if (line > 0) {
    ellipse(layer.pen, box);
    strokeShape(layer.pen, layer.colourOf("edge", "ink"), line);
  }
  layer.inside = box.inset(line + 1);
}

void shadow(Layer& layer) { groundShadow(layer.pen, layer.box); }

// ---- The world ----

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

// A band that runs round the near corner of a floor seen from above; the corner is the middle of the lower
// edge.
void lane(Layer& layer) {
  Box box = layer.box;
  double deep = layer.number("deep", 20), rise = box.width / 4;
  cairo_move_to(layer.pen, box.x, box.bottom() - rise - deep);
  cairo_line_to(layer.pen, box.midX(), box.bottom() - deep);
  cairo_line_to(layer.pen, box.right(), box.bottom() - rise - deep);
  cairo_line_to(layer.pen, box.right(), box.bottom() - rise);
  cairo_line_to(layer.pen, box.midX(), box.bottom());
  cairo_line_to(layer.pen, box.x, box.bottom() - rise);
  cairo_close_path(layer.pen);
  fillShape(layer.pen, layer.colourAt(0, "floor"));
}

// A chequered floor.
void tiles(Layer& layer) {
  int rows = int(layer.number("rows", 8));
  Colour shades[] = {layer.colourAt(0, "floor"), layer.colourAt(1, "floor2")};
  Box box = layer.box;
  double wide = box.width / rows, high = box.height / rows;
  for (int i = 0; i < rows; i++) {
    for (int k = 0; k < rows; k++) {
      diamond(layer.pen, {box.midX() + (i - k - 1) * wide / 2, box.y + (i + k) * high / 2, wide, high});
      setColour(layer.pen, shades[(i + k) % 2]);
      cairo_fill_preserve(layer.pen);
      strokeShape(layer.pen, shades[1].darker(0.08), 1);
    }
  }
}

// A small box seen from the corner: light top, middle left, dark right. tall= is the share of its sides.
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
    setColour(pen, shade);
    cairo_fill_preserve(pen);
    strokeShape(pen, kInk, kLine);
  };
  side(lid.x, body);
  side(lid.right(), body.darker(0.25));
  diamond(pen, lid);
  setColour(pen, top);
  cairo_fill_preserve(pen);
  strokeShape(pen, kInk, kLine);
  layer.inside = {box.x + box.width * 0.2, std::max(0.0, lid.midY() - box.width * 0.56), box.width * 0.6,
                  box.width * 0.6};
}

// An emoji head on a small body: shirt, trousers.
void person(Layer& layer) {
  cairo_t* pen = layer.pen;
  Box box = layer.box;
  double head = std::min(box.width * 0.9, box.height * 0.56), x = box.midX();
  double unit = head / 10;
  double ink = std::max(1.2, unit * 0.16);
  Box body{x - unit * 2.3, box.y + head * 0.86, unit * 4.6, (box.height - head * 0.86) * 0.62};
  groundShadow(pen, {x - unit * 4, box.y, unit * 8, box.height});
  Colour shirt = layer.colourOf("shirt", "look"), trousers = layer.colourOf("trousers", "night");
  auto limb = [&](double x1, double y1, double x2, double y2, const Colour& c, double width) {
    for (bool rim : {true, false}) {
      cairo_move_to(pen, x1, y1);
      cairo_line_to(pen, x2, y2);
      strokeShape(pen, rim ? kInk : c, rim ? width + 2 * ink : width);
    }
  };
  double foot = box.bottom() - unit * 1.1;
  for (double s : {-1.0, 1.0})
    limb(x + s * unit * 1.1, body.bottom() - unit, x + s * unit * 1.2, foot, trousers, unit * 1.5);
  for (double s : {-1.0, 1.0}) {
    limb(x + s * unit * 2.1, body.y + unit * 1.4, x + s * unit * 3.2, body.bottom() - unit * 0.4,
         shirt.darker(0.1), unit * 1.2);
  }
  roundBox(pen, body, unit * 1.7);
  setColour(pen, shirt);
  cairo_fill_preserve(pen);
  strokeShape(pen, kInk, ink);
  drawEmoji(pen, layer.word(0, "🙂"), {x - head / 2, box.y, head, head}, false);
}

void sky(Layer& layer) {
  cairo_rectangle(layer.pen, layer.box.x, layer.box.y, layer.box.width, layer.box.height);
  fillShapeDown(layer.pen, layer.colourAt(0, "sky"), layer.colourAt(1, "paper"), layer.box);
}

// A field whose upper edge rises and falls.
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
  Box b = layer.box;
  cairo_push_group(layer.pen);
  for (Box puff : {Box{0, 0.4, 0.4, 0.6}, Box{0.2, 0.05, 0.42, 0.85}, Box{0.48, 0.22, 0.34, 0.7},
                   Box{0.66, 0.48, 0.34, 0.5}}) {
    ellipse(layer.pen,
            {b.x + puff.x * b.width, b.y + puff.y * b.height, puff.width * b.width, puff.height * b.height});
    fillShape(layer.pen, layer.colourAt(0, "white"));
  }
  cairo_pop_group_to_source(layer.pen);
  cairo_paint_with_alpha(layer.pen, 0.85);
}

// ---- Buildings ----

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

// Striped cloth with a scalloped hem.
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
    setColour(pen, cloth);
    cairo_fill_preserve(pen);
    strokeShape(pen, kInk, 2);
  }
  cairo_rectangle(pen, box.x, box.y, box.width, box.height * 0.2);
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

// A bed of soil seen from the corner, with the same plant in rows.
void field(Layer& layer) {
  cairo_t* pen = layer.pen;
  Box box = layer.box;
  double height = std::min(box.height, box.width / 2);
  Box bed{box.x, box.bottom() - height, box.width, height};
  diamond(pen, bed.moved(0, 5));
  fillShape(pen, colour("soil").darker(0.35));
  diamond(pen, bed);
  setColour(pen, layer.colourOf("soil", "soil"));
  cairo_fill_preserve(pen);
  strokeShape(pen, kInk, 2);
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

// ---- Things put together from parts ----

// The floor below the parts that follow, in tiles; the place of this layer is the place of them all.
void ground(Layer& layer) {
  Size tiles{1, 1};
  if (std::sscanf(layer.word(0, "1x1").c_str(), "%lfx%lf", &tiles.width, &tiles.height) != 2) {
    layer.problem = "a ground is like 2x1";
  }
  layer.scene->setGround(tiles, layer.look.direction + int(layer.number("dir", 0)));
  layer.scene->setScale(layer.number("tile", 0), layer.number("rise", 1));
}

void addPart(Layer& layer, IsoPart::Kind kind) {
  IsoPart part;
  part.kind = kind;
  part.from = layer.point("from", {0, 0, 0});
  part.to = layer.point("to", {1, 1, 0.1});
  part.side = layer.colourAt(0, "wood");
  part.top = layer.options.count("top") ? layer.colourOf("top", "wood") : part.side.lighter(0.3);
  part.line = layer.number("line", part.line);
  layer.scene->add(part);
}

void block(Layer& layer) { addPart(layer, IsoPart::Block); }
void disc(Layer& layer) { addPart(layer, IsoPart::Disc); }
void gable(Layer& layer) { addPart(layer, IsoPart::Roof); }

void stand(Layer& layer) {
  IsoPart part;
  part.kind = IsoPart::Standing;
  part.emoji = layer.word(0);
  part.size = layer.number("wide", 0.6);
  part.from = part.to = layer.point("on", {0.5, 0.5, 0});
  part.to.up += part.size;
  part.shadow = !layer.has("flat");
  layer.scene->add(part);
}

struct NamedWord {
  std::string_view name;
  RecipeWord paint;
};

constexpr NamedWord kWords[] = {
    {"button", button}, {"round", roundButton}, {"plate", plate},       {"outline", outline},
    {"pill", pill},     {"panel", panel},       {"ribbon", ribbon},     {"balloon", balloon},
    {"groove", groove}, {"gauge", gauge},       {"checkbox", checkBox}, {"emoji", emoji},
    {"text", text},     {"glyph", glyph},       {"star", starWord},     {"dot", dot},
    {"rays", rays},     {"slice", slice},       {"waves", waves},       {"spinner", spinner},
    {"circle", circle}, {"shadow", shadow},     {"ground", ground},     {"block", block},
    {"disc", disc},     {"gable", gable},       {"stand", stand},       {"tile", tile},
    {"tiles", tiles},   {"lane", lane},         {"crate", crate},       {"person", person},
    {"roof", roof},     {"awning", awning},     {"window", window},     {"field", field},
    {"sky", sky},       {"hill", hill},         {"cloud", cloud},
};

}  // namespace

RecipeWord findRecipeWord(std::string_view name) {
  for (const NamedWord& word : kWords) {
    if (word.name == name) return word.paint;
  }
  return nullptr;
}

bool isScenePart(RecipeWord word) {
  for (RecipeWord part : {ground, block, disc, gable, stand}) {
    if (word == part) return true;
  }
  return false;
}
