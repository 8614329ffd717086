/*
 * Paints the surfaces on which other content can lie, from keys and plates to window frames,
 * ribbons, balloons and gauges. A drawing function reads its colours and options from the Layer,
 * with a default for what is not given, and paints from back to front with the layer's cairo pen.
 * Fill and stroke use up a path in cairo, so shapes are laid anew between the two. Except for
 * gauge and checkBox, the functions end by setting layer.inside, the area left for content. The
 * table at the end ties the names to the functions, and surfaceWords hands it out.
 */
#include <algorithm>
#include <cmath>

#include "Words.h"

namespace {

using Shape = void (*)(cairo_t*, const Box&, double radius);

void roundShape(cairo_t* pen, const Box& box, double radius) { roundBox(pen, box, radius); }
// Takes a radius it does not use, so that it fits Shape and paintKey can draw either form with the
// same steps.
void ovalShape(cairo_t* pen, const Box& box, double) { ellipse(pen, box); }

// Draws a key as a dark body with a lighter face on it that is shorter by the rim. A press moves
// the face down and shows less rim: at a height of 100 the rim is 4 and the depth 2, so 2 of the
// rim stay in sight.
void paintKey(Layer& layer, Shape shape, double radius) {
  bool pressed = layer.press == Press::Pressed && !layer.has("raised");
  Colour face = layer.press == Press::Disabled ? colour("later") : layer.colourAt(0, "go");
  if (pressed) face = face.darker(0.08);
  // A flat key has no rim, and so no depth either when pressed; the press then shows only in the
  // darker face and the lack of a streak.
  double rim = layer.has("flat") ? 0 : std::min(4.0, layer.box.height * 0.09);
  double depth = pressed ? std::min(2.0, rim) : 0;
  Box whole = layer.box.inset(kLine / 2).withoutTop(depth);
  Box top = whole;
  top.height -= rim - depth;

  cairo_t* pen = layer.pen;
  // A disabled key gets one even fill and a thin edge, and leaves before layer.sunk is set.
  if (layer.press == Press::Disabled) {
    shape(pen, whole, radius);
    fillShape(pen, face.lighter(0.25));
    shape(pen, whole, radius);
    strokeShape(pen, face.darker(0.15), 2);
    layer.inside = top.inset(3);
    return;
  }
  shape(pen, whole, radius);
  fillShape(pen, face.darker(0.25));
  // The clip keeps the face and the streak within the key's outline. It must be lifted before the
  // outline is stroked, or the outer half of that line would be cut away.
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
  // Taking the depth off again gives the same inside for a pressed key as for a resting one, so
  // the content keeps its layout. How far the key went down is passed on separately in sunk.
  layer.inside = top.moved(0, -depth).inset(3);
  layer.sunk = depth;
}

void button(Layer& layer) { paintKey(layer, roundShape, layer.number("r", 12)); }
void roundButton(Layer& layer) { paintKey(layer, ovalShape, 0); }

// Shared by plate and pill. A stroke lies half on each side of its path, so the path runs line / 2
// within the box and the edge ends flush with it. With a line of 4 the edge covers the outer 4
// units and the inside starts at 6.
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

// Strokes without a fill, so what was drawn before stays visible in the middle. The colour comes
// from the first word here, not from the edge option as in plate.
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

// The background of the game's windows: a wooden frame round a sheet of paper.
void panel(Layer& layer) {
  Colour wood = layer.colourOf("frame", "wood");
  double radius = layer.number("r", 22), rim = layer.number("rim", 9), head = layer.number("head", 0);
  cairo_t* pen = layer.pen;
  Box whole = layer.box.inset(1.5);
  roundBox(pen, whole, radius);
  fillShape(pen, wood.darker(0.3));
  Box front = whole;
  // The front is 4 shorter than the whole, which leaves a strip of the dark wood in view below it
  // as the frame's thickness.
  front.height -= 4;
  roundBox(pen, front, radius);
  fillShapeDown(pen, wood.lighter(0.12), wood, front);
  roundBox(pen, {front.x + 6, front.y + 3.5, front.width - 12, 4}, 2);
  fillShape(pen, kWhite.faded(0.28));
  roundBox(pen, whole, radius);
  strokeShape(pen, kInk, 3);
  Box sheet = front.inset(rim);
  // The head counts from the top of the front, and the inset has already used up rim of it. With
  // head=50 and rim=9, another 41 come off.
  if (head > 0) sheet = sheet.withoutTop(head - rim);
  // The sheet's corners are tighter than the frame's, to follow them on the inner side: 22 - 9 *
  // 0.8 gives 14.8. A thick rim cannot bring them below 6.
  double inner = std::max(6.0, radius - rim * 0.8);
  roundBox(pen, sheet, inner);
  fillShape(pen, layer.colourAt(0, "paper"));
  roundBox(pen, {sheet.x + 1, sheet.y + 1, sheet.width - 2, 3}, 1.5);
  fillShape(pen, kInk.faded(0.08));
  roundBox(pen, sheet, inner);
  strokeShape(pen, wood.darker(0.35), 2);
  layer.inside = sheet.inset(4);
}

void ribbon(Layer& layer) {
  Colour cloth = layer.colourAt(0, "spend");
  cairo_t* pen = layer.pen;
  Box box = layer.box.inset(kLine / 2);
  // The fold is bound by both height and width, so neither a tall nor a long ribbon gets outsized
  // ends. A box of 300 by 40 gives min(18, 21) = 18, and a drop of 6.4.
  double fold = std::min(box.height * 0.45, box.width * 0.07), drop = box.height * 0.16;
  // Draws the two notched ends, with side as the sign that mirrors them. They reach 1.7 folds
  // inwards while the front starts after one fold, so the front, painted later, hides their inner
  // edges.
  for (double side : {-1.0, 1.0}) {
    double outer = side < 0 ? box.x : box.right();
    cairo_move_to(pen, outer, box.y + drop);
    cairo_line_to(pen, outer - side * fold * 1.7, box.y + drop);
    cairo_line_to(pen, outer - side * fold * 1.7, box.bottom());
    cairo_line_to(pen, outer, box.bottom());
    cairo_line_to(pen, outer - side * fold * 0.5, box.midY() + drop / 2);
    cairo_close_path(pen);
    paintShape(pen, cloth.darker(0.22), kInk, kLine);
  }
  Box front{box.x + fold, box.y + drop / 2, box.width - 2 * fold, box.height - drop};
  roundBox(pen, front, 5);
  fillShapeDown(pen, cloth.lighter(0.16), cloth, front);
  roundBox(pen, {front.x + 5, front.y + 3.5, front.width - 10, front.height * 0.28}, 4);
  fillShape(pen, kWhite.faded(0.25));
  roundBox(pen, front, 5);
  strokeShape(pen, kInk, kLine);
  layer.inside = front.inset(3);
}

// A speech balloon.
void balloon(Layer& layer) {
  // Asking count first keeps the lookup from adding an empty tail entry to the options. A value
  // other than down, up or left is handled as right.
  std::string side = layer.options.count("tail") ? layer.options["tail"] : "down";
  double tip = layer.number("tip", std::min(layer.box.width, layer.box.height) * 0.18);
  double radius = layer.number("r", 14);
  const Box whole = layer.box.inset(kLine);
  const bool upright = side == "down" || side == "up";
  // The body gives up the tip's length on the side of the tail. For up and left its origin has to
  // move as well, since the room is needed before it.
  Box body = whole;
  (upright ? body.height : body.width) -= tip;
  if (side == "up") body.y += tip;
  if (side == "left") body.x += tip;
  // The foot is a fraction along the edge that bears the tail: 0.5 is the middle, and 0.2 on a
  // width of 100 puts the tip 20 from the left.
  double foot = layer.number("foot", 0.5);
  double tipX = upright ? whole.x + whole.width * foot : side == "left" ? whole.x : whole.right();
  double tipY = !upright ? whole.y + whole.height * foot : side == "up" ? whole.y : whole.bottom();
  cairo_t* pen = layer.pen;
  auto tail = [&] {
    double footX = upright ? tipX : side == "left" ? body.x : body.right();
    double footY = !upright ? tipY : side == "up" ? body.y : body.bottom();
    double dx = upright ? tip * 0.75 : 0, dy = upright ? 0 : tip * 0.75;
    cairo_move_to(pen, footX - dx, footY - dy);
    cairo_line_to(pen, tipX, tipY);
    cairo_line_to(pen, footX + dx, footY + dy);
  };
  Colour fill = layer.colourAt(0, "white");
  // Body and tail are stroked together at double width, then both are filled. The fills cover the
  // inner half of the line and the seam between the two, so one outline of kLine runs round the
  // whole balloon. Filling first would leave the seam visible.
  roundBox(pen, body, radius);
  tail();
  strokeShape(pen, kInk, kLine * 2);
  roundBox(pen, body, radius);
  fillShape(pen, fill);
  tail();
  fillShape(pen, fill);
  layer.inside = body.inset(5);
}

// The hollow in which a gauge or a slider runs.
void groove(Layer& layer) {
  Colour base = layer.colourAt(0, "darkwood");
  Box box = layer.box.inset(1);
  double radius = layer.number("r", 1000);
  roundBox(layer.pen, box, radius);
  // The dark end of the shading is at the top, the reverse of plate, which makes the surface look
  // sunk.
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
  // The binding goes by the order of the fields in Box, so changing that order would mix up these
  // values without an error.
  const auto& [x, y, width, height] = layer.box;
  const Box streak{x + 2, y + height * 0.16, width - 4, height * 0.28};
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
  // Draws the tick twice, a wide one in ink and a narrower one in colour over it. For a box 40
  // wide the widths are 11.2 and 6.8, which leaves 2.2 of ink on either side; the 0.2 in the
  // colour test lies between the two factors.
  for (double width : {box.width * 0.28, box.width * 0.17}) {
    cairo_move_to(layer.pen, mark.x, mark.y + mark.height * 0.55);
    cairo_line_to(layer.pen, mark.x + mark.width * 0.38, mark.bottom() - mark.height * 0.05);
    cairo_line_to(layer.pen, mark.right() + 1, mark.y);
    strokeShape(layer.pen, width > box.width * 0.2 ? kInk : colour("go").lighter(0.1), width);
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
  // The box is already inset by half the line, so with a line of 4 the inside starts 2 + 5 = 7
  // from the layer's edge.
  layer.inside = box.inset(line + 1);
}

constexpr NamedWord kWords[] = {
    {"button", button},   {"round", roundButton}, {"plate", plate}, {"outline", outline},
    {"pill", pill},       {"circle", circle},     {"panel", panel}, {"ribbon", ribbon},
    {"balloon", balloon}, {"groove", groove},     {"gauge", gauge}, {"checkbox", checkBox},
};

}  // namespace

// The span only points at the table, which lives as long as the program, so callers may keep it.
std::span<const NamedWord> surfaceWords() { return kWords; }
