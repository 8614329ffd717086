/*
 * Paints the single things of a picture: emoji, text, line glyphs, stars, glows, wheel slices,
 * dotted trails, rays, a spinner and shadows. The functions share no state but the Layer they are
 * given, from which they take words, options and box, and whose pen they draw with. When emoji or
 * glyph cannot show what was asked for, it leaves a message in layer.problem. The table at the end
 * gives the functions their names, and thingWords hands it out.
 */
#include <algorithm>
#include <cmath>

#include "Words.h"

namespace {

void emoji(Layer& layer) {
  Tint tint = layer.press == Press::Disabled || layer.has("grey") ? Tint::Grey : Tint::None;
  std::string what = layer.word(0);
  Box box = layer.box;
  bool stands = layer.has("shadow");
  double outline = layer.number("outline", 0);
  // Keeps room for the shadow below the emoji. A box of 100 by 100 gives up min(10, 11.5) = 10 of
  // its height.
  if (stands) box.height -= std::min(box.width * 0.1, box.height * 0.115);
  box = box.inset(outline);
  if (stands) {
    // Draws the emoji invisibly first, to learn which place it takes.
    groundShadow(layer.pen, drawEmoji(layer.pen, what, box, true, Tint::Silhouette, kInk.faded(0)));
  }
  // The rim goes over the shadow and under the emoji, so this order of the three must stay. The
  // inset above has made room for it.
  if (outline > 0) outlineEmoji(layer.pen, what, box, stands, outline, layer.colourOf("rim", "white"));
  Box covered = drawEmoji(layer.pen, what, box, stands, tint);
  // In UTF-8 a character beyond ASCII starts with a byte whose high bit is set, so the first byte
  // is enough: "7" is 0x37 and fails the test. The drawing is done by then; only the message is
  // added.
  bool isPicture = !what.empty() && (what[0] & 0x80);  // letters and digits are no emoji
  if (!covered.width || !isPicture) layer.problem = "an emoji that the font lacks: '" + what + "'";
}

void text(Layer& layer) {
  TextLook look;
  // Without pt= the size follows the box up to a limit: a height of 30 gives 18, while a height of
  // 60 would give 36 and is held at 28.
  look.size = layer.number("pt", std::min(28.0, layer.box.height * 0.6));
  look.fill = layer.colourAt(1, "white");
  look.outline = layer.colourOf("rim", "ink");
  // Dark text gets no outline unless line= asks for one, as the default rim is ink and would blur
  // the letters. A grey of 0.3 in each channel adds up to 0.9 and counts as dark; white adds up to
  // 3.
  bool dark = look.fill.red + look.fill.green + look.fill.blue < 1.2;
  look.outlineWidth = layer.number("line", dark ? 0 : std::max(1.2, look.size * 0.075));
  look.depth = layer.number("depth", 0);
  drawText(layer.pen, layer.word(0), layer.box, look);
}

// A glyph as a set of open lines. Their points lie in a square from 0 to 1, with width as x and
// height as y, counted downwards. The name is a view, so it has to point at text that outlives the
// table, such as a literal.
struct Mark {
  std::string_view name;
  std::vector<std::vector<Size>> lines;
};

// The table is built at the first call and then shared. It must be returned by reference, because
// glyph compares iterators from separate calls. Lines are stroked and not closed, so a closed form
// such as "play" repeats its first point at the end, and the ring of "lens" is made of eight
// straight pieces.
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
  // The rims of all lines are drawn before the first coloured line. Doing both line by line would
  // lay the rim of the second stroke of "cross" over the colour of the first.
  for (bool rim : {true, false}) {
    for (const auto& line : mark->lines) {
      for (const Size& point : line) {
        // With no current point, cairo_line_to acts as a move, so the first point starts the line.
        // This needs the path to be empty again after each stroke.
        cairo_line_to(layer.pen, left + point.width * side, top + point.height * side);
      }
      strokeShape(layer.pen, rim ? kInk : layer.colourAt(1, "white"), rim ? width + 3.6 : width);
    }
  }
}

void starWord(Layer& layer) {
  Colour fill = layer.colourAt(0, "gold");
  Box box = layer.box.inset(kLine);
  // A fraction is cut off, so 5.9 still means 5. Both calls of star need the same points and
  // waist, or the outline would not fit the fill.
  int points = int(layer.number("points", 5));
  double waist = layer.number("waist", 0.52);
  star(layer.pen, box, points, waist);
  fillShapeDown(layer.pen, fill.lighter(0.25), fill.darker(0.06), box);
  star(layer.pen, box, points, waist);
  strokeShape(layer.pen, kInk, layer.number("line", kLine));
}

void dot(Layer& layer) {
  Colour light = layer.colourAt(0, "white");
  Box box = layer.box;
  double radius = std::min(box.width, box.height) / 2;
  cairo_pattern_t* glow =
      cairo_pattern_create_radial(box.midX(), box.midY(), 0, box.midX(), box.midY(), radius);
  // The light is full up to core, then falls quickly and fades out slowly. With 0.15 the middle
  // stop lies at 0.15 + 0.85 * 0.45 = 0.5325.
  double core = layer.number("core", 0.15);
  cairo_pattern_add_color_stop_rgba(glow, core, light.red, light.green, light.blue, 1);
  cairo_pattern_add_color_stop_rgba(glow, core + (1 - core) * 0.45, light.red, light.green, light.blue, 0.35);
  cairo_pattern_add_color_stop_rgba(glow, 1, light.red, light.green, light.blue, 0);
  cairo_set_source(layer.pen, glow);
  // Paints without a path. Beyond the radius cairo goes on with the last stop, which is fully
  // transparent, so nothing shows outside the circle.
  cairo_paint(layer.pen);
  cairo_pattern_destroy(glow);
}

// A piece of a wheel, between the angles from= and to=, which are in degrees, clockwise from the top.
void slice(Layer& layer) {
  Box box = layer.box;
  double radius = std::min(box.width, box.height) / 2;
  // Cairo counts angles from the right-hand side, clockwise on a surface whose y runs down; taking
  // off a quarter turn puts 0 at the top.
  double from = layer.number("from", 0) * M_PI / 180 - M_PI / 2,
         to = layer.number("to", 45) * M_PI / 180 - M_PI / 2;
  cairo_move_to(layer.pen, box.midX(), box.midY());
  cairo_arc(layer.pen, box.midX(), box.midY(), radius, from, to);
  cairo_close_path(layer.pen);
  paintShape(layer.pen, layer.colourAt(0, "gold"), kInk, 2);
  if (layer.word(1).empty()) return;
  double size = radius * 0.34, out = radius * 0.6;
  // Moves the origin to the hub and turns the pen, so that the emoji can be placed straight above
  // it. Adding the quarter turn undoes the shift made above: a slice from 0 to 45 turns by 22.5
  // degrees. With a radius of 100 the emoji is 34 high and spans 43 to 77 from the hub. The pen
  // stays turned afterwards, so this has to come last.
  cairo_translate(layer.pen, box.midX(), box.midY());
  cairo_rotate(layer.pen, (from + to) / 2 + M_PI / 2);
  drawEmoji(layer.pen, layer.word(1), {-size / 2, -out - size / 2, size, size}, false);
}

// A dotted line through the points given after the colour.
void trail(Layer& layer) {
  std::vector<Size> way;
  for (size_t i = 1; i < layer.words.size(); i++) {
    Size point;
    // Words that do not begin with two numbers joined by a comma are passed over. The points are
    // used as pen coordinates and are not shifted by the layer's box.
    if (std::sscanf(layer.words[i].c_str(), "%lf,%lf", &point.width, &point.height) == 2)
      way.push_back(point);
  }
  // The rest is the distance from the start of the current stretch to the next dot. It carries
  // over at corners, so the spacing stays even along the way: with a step of 30 and a first
  // stretch of 50, dots fall at 0 and 30, and the next one 10 into the second stretch. Two equal
  // points in a row give a length of 0, for which the inner loop does not run, so nothing is
  // divided by it.
  double step = layer.number("step", 30), dot = layer.number("dot", 10), rest = 0;
  for (size_t i = 1; i < way.size(); i++) {
    double dx = way[i].width - way[i - 1].width, dy = way[i].height - way[i - 1].height;
    double length = std::hypot(dx, dy);
    for (; rest < length; rest += step) {
      ellipse(layer.pen, {way[i - 1].width + dx * rest / length - dot / 2,
                          way[i - 1].height + dy * rest / length - dot * 0.35, dot, dot * 0.7});
      fillShape(layer.pen, layer.colourAt(0, "white"));
    }
    rest -= length;
  }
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
    // A ray takes up half of its share of the circle, which makes the gaps as wide as the rays: 12
    // rays are 15 degrees wide and 30 apart.
    double middle = 2 * M_PI * i / count, half = M_PI / count * 0.5;
    cairo_move_to(layer.pen, box.midX(), box.midY());
    cairo_arc(layer.pen, box.midX(), box.midY(), radius, middle - half, middle + half);
    cairo_close_path(layer.pen);
  }
  // The rays have been gathered in one path, so a single fill with the shared fade paints them
  // together.
  cairo_set_source(layer.pen, fade);
  cairo_fill(layer.pen);
  cairo_pattern_destroy(fade);
}

// A ring of beads. The bead with the number step= is the largest; the farther a bead is behind it, the
// smaller and paler it is.
void spinner(Layer& layer) {
  Box box = layer.box;
  Colour bead = layer.colourAt(0, "gold");
  double radius = std::min(box.width, box.height) / 2;
  int lead = int(layer.number("step", 0));
  for (int i = 0; i < 12; i++) {
    double angle = i * M_PI / 6 - M_PI / 2;
    // In C++ the remainder of a negative number is negative, so 12 is added and the remainder
    // taken again. For lead 2, bead 5 gives -3, then 9, and a freshness of 0.25; the lead itself
    // gets 1. A step past 11 simply goes round again.
    double fresh = 1 - ((lead - i) % 12 + 12) % 12 / 12.0;
    // The half-width runs from 0.0975 of the radius for the last bead to 0.18 for the lead. With
    // the centres at 0.78, the largest bead ends at 0.96 and stays within the circle.
    double size = radius * (0.09 + 0.09 * fresh);
    double x = box.midX() + std::cos(angle) * radius * 0.78, y = box.midY() + std::sin(angle) * radius * 0.78;
    ellipse(layer.pen, {x - size, y - size, size * 2, size * 2});
    paintShape(layer.pen, kWhite.mixed(bead, fresh).faded(0.25 + 0.75 * fresh), kInk.faded(0.2 + 0.8 * fresh),
               1.4);
  }
}

// The shadow below a thing that fills the box. With "soft", the shadow itself fills the box.
void shadow(Layer& layer) {
  if (layer.has("soft")) return softShadow(layer.pen, layer.box);
  groundShadow(layer.pen, layer.box);
}

// The names here are what a lookup sees, and they can differ from the function's name, as with
// "star" and starWord.
constexpr NamedWord kWords[] = {
    {"emoji", emoji}, {"text", text}, {"glyph", glyph},     {"star", starWord}, {"dot", dot},
    {"slice", slice}, {"rays", rays}, {"spinner", spinner}, {"shadow", shadow}, {"trail", trail},
};

}  // namespace

std::span<const NamedWord> thingWords() { return kWords; }
