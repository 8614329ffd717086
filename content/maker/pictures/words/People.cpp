// Draws people: the head of an emoji, with a drawn body and hat.
#include <algorithm>
#include <array>
#include <cmath>

#include "Words.h"

namespace {

enum class Hair { Long, Short, Bushy, Bun, Bald, Scarf, Turban, Cap };
enum class Hat { None, Cook, Straw, Captain, Felt, Wizard, Party };
enum class Dress { Plain, Apron, Cook, Suit, Coat, Dungarees, Robe };

// The colours of a skin tone. `sign` is the character that gives an emoji this tone.
struct Tone {
  std::string_view sign, skin, shade, hair;
};

constexpr Tone kTones[] = {
    {"", "#ffca28", "#eda600", "#543930"},     {"🏻", "#f9ddbd", "#edc391", "#312d2d"},
    {"🏼", "#e0bb95", "#c48e6a", "#ab872f"}, {"🏽", "#ba8d68", "#99674f", "#543930"},
    {"🏾", "#a56c43", "#7a4c32", "#3c2c23"}, {"🏿", "#70534a", "#563d35", "#232020"},
};

struct Looks {
  std::string who;
  std::string face;  // the emoji whose head is shown
  Hair hair = Hair::Short;
  std::string_view colour;  // colour of the hair or the scarf; empty: the hair colour of `tone`
  Hat hat = Hat::None;
  Dress dress = Dress::Plain;
  Tone tone = kTones[0];
};

const Looks kLooks[] = {
    {"👩", "👩", Hair::Long},
    {"👨", "👨"},
    {"👵", "👵", Hair::Bun, "#a8a8a8"},
    {"👴", "👴", Hair::Bald, "#b4b4b4"},
    {"👧", "👧", Hair::Long},
    {"👦", "👦"},
    {"🧔", "🧔", Hair::Bushy},
    {"🧑", "🧑", Hair::Bushy},
    {"👱‍♀️", "👱‍♀️", Hair::Long, "#fbd63a"},
    {"👱‍♂️", "👱‍♂️", Hair::Short, "#fbd63a"},
    {"🧕", "🧕", Hair::Scarf, "#8e24aa"},
    {"👳‍♂️", "👳‍♂️", Hair::Turban, "", Hat::None, Dress::Robe},
    {"👲", "👲", Hair::Cap, ""},
    {"👨‍🍳", "👨", Hair::Short, "", Hat::Cook, Dress::Cook},
    {"👩‍🍳", "👩", Hair::Long, "", Hat::Cook, Dress::Cook},
    {"🧑‍🍳", "🧑", Hair::Bushy, "", Hat::Cook, Dress::Cook},
    {"👩‍🌾", "👩", Hair::Long, "", Hat::Straw, Dress::Dungarees},
    {"🧑‍🌾", "🧑", Hair::Bushy, "", Hat::Straw, Dress::Dungarees},
    {"👨‍✈️", "👨", Hair::Short, "", Hat::Captain, Dress::Suit},
    {"🎃", "🎃", Hair::Short, "", Hat::Straw, Dress::Dungarees},
    {"💁‍♀️", "👩", Hair::Long, "", Hat::None, Dress::Apron},
    {"💁‍♂️", "👨", Hair::Short, "", Hat::None, Dress::Apron},
    {"🙋‍♀️", "👧", Hair::Long},
    {"🤵", "🧑", Hair::Bushy, "", Hat::None, Dress::Suit},
    {"👩‍💼", "👩", Hair::Long, "", Hat::None, Dress::Suit},
    {"👨‍💼", "👨", Hair::Short, "", Hat::None, Dress::Suit},
    {"👸", "👸", Hair::Long},
    {"🤴", "🤴"},
    {"👨‍⚕️", "👨", Hair::Short, "", Hat::None, Dress::Coat},
    {"👩‍⚕️", "👩", Hair::Long, "", Hat::None, Dress::Coat},
    {"👨‍🔬", "🧑", Hair::Bushy, "", Hat::None, Dress::Coat},
    {"🥳", "👦", Hair::Short, "", Hat::Party},
    {"👩‍🎤", "👩‍🦰", Hair::Long, "#e64a19"},
    {"👩‍🦰", "👩‍🦰", Hair::Long, "#e64a19"},
    {"👩‍🦱", "👩‍🦱", Hair::Bushy},
    {"👩‍🦳", "👩‍🦳", Hair::Long, "#cfcfcf"},
    {"👨‍🦱", "👨‍🦱"},
    {"👨‍🦲", "👨‍🦲", Hair::Bald, "skin"},
    {"🧙‍♂️", "🧔", Hair::Bushy, "", Hat::Wizard, Dress::Robe},
    {"🕵️‍♂️", "👨", Hair::Short, "", Hat::Felt, Dress::Suit},
    {"👨‍🦳", "👨‍🦳", Hair::Short, "#cfcfcf", Hat::None, Dress::Suit},
};

// Where an emoji has its face, as shares of the emoji's width and height. `eyes` is the distance of the eyes
// from the top, `apart` their distance from each other. `left`, `right` and `chin` are the edges of the head.
struct FaceShape {
  std::string_view face;
  double eyes = .59, apart = .4;
  double left = 0, right = 1, chin = 1;
};

constexpr FaceShape kFaces[] = {
    {"👨", .589, .428},
    {"👵", .611, .436},
    {"👴", .582, .404},
    {"👧", .637, .362},
    {"👦", .644, .414},
    {"🧔", .576, .394},
    {"🧑", .594, .368},
    {"👸", .637, .364},
    {"🤴", .637, .364},
    {"👱‍♀️", .459, .316, .09, .91, .765},
    {"👱‍♂️", .456, .326, .13, .87, .76},
    {"🧕", .459, .316, .08, .93, .86},
    {"👳‍♂️", .457, .318, .1, .9, .755},
    {"👲", .471, .312, .05, .95, .78},
    {"👩‍🦰", .465, .316, .11, .9, .765},
    {"👨‍🦳", .458, .324, .13, .87, .76},
    {"👩‍🦱", .465, .316, .11, .9, .765},
    {"👩‍🦳", .465, .316, .11, .9, .765},
    {"👨‍🦱", .458, .324, .13, .87, .76},
    {"👨‍🦲", .458, .324, .13, .87, .76},
};

FaceShape shapeOf(std::string_view face) {
  auto known =
      std::find_if(std::begin(kFaces), std::end(kFaces), [=](auto& shape) { return shape.face == face; });
  return known == std::end(kFaces) ? FaceShape{} : *known;
}

std::string without(std::string text, std::string_view sign) {
  for (size_t at = sign.empty() ? text.npos : text.find(sign); at != text.npos; at = text.find(sign)) {
    text.erase(at, sign.size());
  }
  return text;
}

Looks looksOf(std::string who) {
  constexpr std::string_view kInvisible = "\uFE0F";  // emojis with a skin tone may lack it
  Tone tone = kTones[0];
  for (const Tone& other : kTones) {
    if (who.find(other.sign) != who.npos) tone = other;
  }
  who = without(who, tone.sign);
  Looks found;
  found.face = who;
  for (const Looks& looks : kLooks) {
    if (without(looks.who, kInvisible) == without(who, kInvisible)) found = looks;
  }
  found.tone = tone;
  if (found.colour.empty()) found.colour = tone.hair;
  if (found.colour == "skin") found.colour = tone.skin;
  return found;
}

// Returns the emoji whose head is shown, in the person's skin tone.
std::string emojiOf(const Looks& looks) {
  constexpr size_t kFirst = 4;
  return std::string(looks.face).insert(std::min(kFirst, looks.face.size()), looks.tone.sign);
}

// Returns how far a hat rises above the face, as a share of the face's height.
double riseOf(Hat hat) {
  switch (hat) {
    case Hat::Cook:
      return .34;
    case Hat::Straw:
      return .14;
    case Hat::Captain:
      return .14;
    case Hat::Felt:
      return .16;
    case Hat::Wizard:
      return .5;
    case Hat::Party:
      return .34;
    case Hat::None:
      break;
  }
  return 0;
}

// Draws in the coordinates of a face or a body: x runs from -1 at its left edge to 1 at its right edge, y
// from 0 at its top to 1 at its bottom.
struct Face {
  cairo_t* pen;
  Box box;

  double x(double at) const { return box.midX() + at * box.width / 2; }
  double y(double at) const { return box.y + at * box.height; }
  void oval(double atX, double atY, double wide, double high) const {
    ellipse(pen, {x(atX - wide), y(atY - high), wide * box.width, 2 * high * box.height});
  }
  void block(double left, double top, double right, double bottom, double radius = 0) const {
    roundBox(pen, {x(left), y(top), x(right) - x(left), y(bottom) - y(top)}, radius * box.width);
  }
  void line(const Colour& colour, double width) const { strokeShape(pen, colour, width * box.width); }
};

// Draws the emoji's head without its shoulders, and returns the area of the head.
Box drawHead(cairo_t* pen, const Looks& looks, const Box& room, Tint tint, const Colour& flat) {
  const FaceShape shape = shapeOf(looks.face);
  const std::string emoji = emojiOf(looks);
  // Draws the emoji invisibly first, to learn its size.
  Box whole = drawEmoji(pen, emoji, {0, 0, 100, 100}, true, Tint::Silhouette, kInk.faded(0));
  double wide = whole.width * (shape.right - shape.left), high = whole.height * shape.chin;
  double scale = std::min(room.width / wide, room.height / high);
  Box head{room.midX() - wide * scale / 2, room.bottom() - high * scale, wide * scale, high * scale};
  cairo_save(pen);
  double round = head.width * .42;
  cairo_move_to(pen, head.x, head.y);
  cairo_line_to(pen, head.right(), head.y);
  cairo_line_to(pen, head.right(), head.bottom() - round);
  cairo_curve_to(pen, head.right(), head.bottom() - round * .3, head.right() - round * .4, head.bottom(),
                 head.midX(), head.bottom());
  cairo_curve_to(pen, head.x + round * .4, head.bottom(), head.x, head.bottom() - round * .3, head.x,
                 head.bottom() - round);
  cairo_clip(pen);
  Box picture{head.x - whole.width * shape.left * scale, head.y, whole.width * scale, whole.height * scale};
  drawEmoji(pen, emoji, picture, true, tint, flat);
  cairo_restore(pen);
  return head;
}

void shine(const Face& face, const Colour& hair, double top) {
  cairo_move_to(face.pen, face.x(-.62), face.y(top + .2));
  cairo_curve_to(face.pen, face.x(-.4), face.y(top + .06), face.x(.1), face.y(top + .04), face.x(.3),
                 face.y(top + .1));
  face.line(hair.lighter(.35).faded(.45), .07);
}

constexpr double kPartings[] = {-.52, -.04, .46};

// Locks that part from each other towards the tips of the hair.
void strands(const Face& face, const Colour& hair, double top, double bottom) {
  for (double at : kPartings) {
    cairo_move_to(face.pen, face.x(at), face.y(bottom));
    cairo_curve_to(face.pen, face.x(at * 1.12), face.y(bottom - .14), face.x(at * 1.08), face.y(bottom - .3),
                   face.x(at * .86), face.y(bottom - .44));
    face.line(hair.darker(.22), .045);
  }
  shine(face, hair, top);
}

Box drawBackOfHead(cairo_t* pen, const Looks& looks, const Box& room) {
  const Colour hair = colour(looks.colour), shade = colour(looks.tone.shade);
  const bool hairy = looks.hair == Hair::Long || looks.hair == Hair::Scarf || looks.hair == Hair::Bushy ||
                     looks.hair == Hair::Cap;
  cairo_push_group(pen);
  Face face{pen, drawHead(pen, looks, room, Tint::Silhouette, hairy ? hair : colour(looks.tone.skin))};
  cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
  auto neck = [&](double high) {
    face.oval(0, 1.04, .42, high);
    fillShape(pen, shade);
  };
  switch (looks.hair) {
    case Hair::Long:
      strands(face, hair, .06, .96);
      cairo_set_operator(pen, CAIRO_OPERATOR_DEST_OUT);
      for (double at : kPartings) {
        cairo_move_to(pen, face.x(at - .13), face.y(1.02));
        cairo_line_to(pen, face.x(at), face.y(.88));
        cairo_line_to(pen, face.x(at + .13), face.y(1.02));
        fillShape(pen, kInk);
      }
      break;
    case Hair::Bushy:
      neck(.15);
      strands(face, hair, .08, .84);
      break;
    case Hair::Short:
      face.oval(0, 1, .62, .2);
      fillShape(pen, shade);
      face.block(-1.1, -.1, 1.1, .44);
      fillShape(pen, hair);
      face.oval(0, .44, .93, .42);
      fillShape(pen, hair);
      shine(face, hair, .06);
      break;
    case Hair::Bun:
      face.oval(0, 1, .6, .2);
      fillShape(pen, shade);
      face.block(-1, -.1, 1, .45);
      fillShape(pen, hair);
      face.oval(0, .5, .9, .4);
      fillShape(pen, hair);
      strands(face, hair, .24, .84);
      face.oval(0, .1, .46, .13);
      paintShape(pen, hair.lighter(.2), hair.darker(.25), face.box.width * .03);
      break;
    case Hair::Bald:
      face.oval(0, 1, .6, .16);
      fillShape(pen, shade);
      face.oval(-.3, .2, .26, .08);
      fillShape(pen, kWhite.faded(.4));
      for (double side : {-1.0, 1.0}) {
        face.oval(side * .86, .46, .36, .3);
        fillShape(pen, hair);
        face.oval(side * .52, .68, .34, .12);
        fillShape(pen, hair);
      }
      break;
    case Hair::Scarf:
      for (double top : {.1, .34, .58}) {
        cairo_move_to(pen, face.x(-.95), face.y(top));
        cairo_curve_to(pen, face.x(-.5), face.y(top + .34), face.x(.4), face.y(top + .4), face.x(.98),
                       face.y(top + .1));
        face.line(hair.darker(.28), .045);
      }
      break;
    case Hair::Turban:
    case Hair::Cap: {
      if (looks.hair == Hair::Turban) {
        face.block(-1.1, .3, 1.1, .5);
        fillShape(pen, hair);
        face.oval(0, .48, .93, .38);
        fillShape(pen, hair);
      } else {
        neck(.14);
        strands(face, hair, .3, .86);
      }
      // The upper part of the emoji shows only the turban or the cap, so it is used for the back as well.
      const double cloth = looks.hair == Hair::Turban ? .4 : .25;
      cairo_save(pen);
      face.block(-1.1, -.1, 1.1, cloth);
      cairo_clip(pen);
      drawHead(pen, looks, room, Tint::None, {});
      cairo_restore(pen);
      if (looks.hair == Hair::Cap) {
        face.block(-1, .25, 1, .42, .1);
        fillShape(pen, colour("#424242"));
      } else {
        face.block(-.84, .36, .84, .46, .05);
        fillShape(pen, colour("#cfd3d6"));
      }
      break;
    }
  }
  cairo_pop_group_to_source(pen);
  cairo_paint(pen);
  return face.box;
}

void drawHat(const Face& face, Hat hat, bool back) {
  cairo_t* pen = face.pen;
  const double thin = std::min(face.box.width * .028, 1.5);
  auto brim = [&](const Colour& cloth, double wide, double high, double at) {
    face.oval(0, at, wide, high);
    paintShape(pen, cloth, kInk, thin);
  };
  auto dome = [&](const Colour& cloth, double wide, double top, double bottom) {
    cairo_move_to(pen, face.x(-wide), face.y(bottom));
    cairo_curve_to(pen, face.x(-wide), face.y(top), face.x(-wide * .7), face.y(top), face.x(0), face.y(top));
    cairo_curve_to(pen, face.x(wide * .7), face.y(top), face.x(wide), face.y(top), face.x(wide),
                   face.y(bottom));
    cairo_curve_to(pen, face.x(wide * .5), face.y(bottom + .06), face.x(-wide * .5), face.y(bottom + .06),
                   face.x(-wide), face.y(bottom));
    paintShape(pen, cloth, kInk, thin);
  };
  auto cone = [&](const Colour& cloth, double wide, double top, double bottom, double lean) {
    cairo_move_to(pen, face.x(-wide), face.y(bottom));
    cairo_line_to(pen, face.x(lean), face.y(top));
    cairo_line_to(pen, face.x(wide), face.y(bottom));
    cairo_curve_to(pen, face.x(wide * .5), face.y(bottom + .07), face.x(-wide * .5), face.y(bottom + .07),
                   face.x(-wide), face.y(bottom));
    paintShape(pen, cloth, kInk, thin);
  };
  switch (hat) {
    case Hat::None:
      break;
    case Hat::Cook: {
      const Colour shade = colour("#d9dde2");
      auto puffs = [&] {
        face.oval(-.6, -.04, .44, .17);
        face.oval(.6, -.04, .44, .17);
        face.oval(0, -.1, .6, .2);
        face.block(-.8, -.02, .8, .2);
      };
      puffs();
      strokeShape(pen, kInk, thin * 2);
      puffs();
      fillShape(pen, kWhite);
      for (double at : {-.42, 0., .42}) {
        cairo_move_to(pen, face.x(at), face.y(.1));
        cairo_line_to(pen, face.x(at * 1.15), face.y(-.06));
      }
      face.line(shade.darker(.1), .035);
      cairo_move_to(pen, face.x(-.84), face.y(.1));
      cairo_curve_to(pen, face.x(-.4), face.y(.15), face.x(.4), face.y(.15), face.x(.84), face.y(.1));
      cairo_line_to(pen, face.x(.84), face.y(.27));
      cairo_curve_to(pen, face.x(.4), face.y(.32), face.x(-.4), face.y(.32), face.x(-.84), face.y(.27));
      cairo_close_path(pen);
      paintShape(pen, colour("#f2f4f6"), kInk, thin);
      break;
    }
    case Hat::Straw:
      brim(colour("#f2c24e"), 1.3, .12, .2);
      dome(colour("#fbd66e"), .72, -.14, .18);
      cairo_move_to(pen, face.x(-.7), face.y(.13));
      cairo_curve_to(pen, face.x(-.4), face.y(.19), face.x(.4), face.y(.19), face.x(.7), face.y(.13));
      face.line(colour("title"), .07);
      break;
    case Hat::Captain:
      dome(kWhite, 1.02, -.14, .12);
      face.block(-.86, .08, .86, .24, .04);
      paintShape(pen, colour("night"), kInk, thin);
      if (back) break;
      face.oval(0, .26, .74, .06);
      paintShape(pen, colour("ink"), kInk, thin);
      face.oval(0, .1, .17, .075);
      paintShape(pen, colour("gold"), kInk, thin);
      break;
    case Hat::Felt:
      brim(colour("#6d5647"), 1.16, .085, .2);
      dome(colour("#836857"), .76, -.16, .18);
      cairo_move_to(pen, face.x(-.74), face.y(.13));
      cairo_curve_to(pen, face.x(-.4), face.y(.19), face.x(.4), face.y(.19), face.x(.74), face.y(.13));
      face.line(colour("ink"), .07);
      break;
    case Hat::Wizard:
      brim(colour("#3f4fa8"), 1.2, .09, .2);
      cone(colour("#5666c4"), .74, -.5, .18, .3);
      for (auto [x, y, size] :
           {std::array{-.24, .04, .2}, std::array{.3, -.08, .16}, std::array{.12, -.3, .13}}) {
        star(pen,
             {face.x(x - size), face.y(y) - size * face.box.width / 2, size * face.box.width,
              size * face.box.width},
             5, .5);
        fillShape(pen, colour("gold"));
      }
      break;
    case Hat::Party:
      cone(colour("spend"), .46, -.28, .12, .1);
      cairo_move_to(pen, face.x(-.32), face.y(0));
      cairo_line_to(pen, face.x(.36), face.y(.04));
      cairo_move_to(pen, face.x(-.1), face.y(-.17));
      cairo_line_to(pen, face.x(.24), face.y(-.14));
      face.line(colour("gold"), .07);
      face.oval(.1, -.28, .14, .065);
      paintShape(pen, colour("gold"), kInk, thin);
      break;
  }
}

double inkOf(const Box& head) { return std::clamp(std::min(head.width, head.height) * .026, .9, 3.); }

Box roomOfHead(const Looks& looks, const Box& box) {
  Box room = box.inset(inkOf(box));
  const double side = std::min(room.width, room.height / (1 + riseOf(looks.hat)));
  if (looks.hat == Hat::Cook) room = {room.x + room.width * .06, room.y, room.width * .88, room.height};
  if (looks.hat == Hat::Straw || looks.hat == Hat::Felt || looks.hat == Hat::Wizard)
    room = {room.midX() - room.width * .4, room.y, room.width * .8, room.height};
  return {room.x, room.bottom() - side, room.width, side};
}

// Draws head and hat, with one line of ink around both.
void paintHead(cairo_t* pen, const Looks& looks, const Box& box, bool back) {
  const double ink = inkOf(box);
  const Box room = roomOfHead(looks, box);
  cairo_push_group(pen);
  Face face{pen, back ? drawBackOfHead(pen, looks, room) : drawHead(pen, looks, room, Tint::None, {})};
  drawHat(face, looks.hat, back);
  cairo_pattern_t* head = cairo_pop_group(pen);
  setColour(pen, kInk);
  for (int i = 0; i < 16; i++) {
    cairo_save(pen);
    cairo_translate(pen, std::cos(i * M_PI / 8) * ink, std::sin(i * M_PI / 8) * ink);
    cairo_mask(pen, head);
    cairo_restore(pen);
  }
  cairo_set_source(pen, head);
  cairo_paint(pen);
  cairo_pattern_destroy(head);
}

struct Point {
  double x, y;
};

enum class End { Hand, Shoe };

void paintLimb(cairo_t* pen, Point from, Point to, double width, const Colour& cloth, End end,
               const Tone& tone, double ink) {
  if (end == End::Hand) {
    ellipse(pen, {to.x - width * .5, to.y - width * .5, width, width});
    paintShape(pen, colour(tone.skin), kInk, ink);
  } else {
    roundBox(pen, {to.x - width * .74, to.y - width * .42, width * 1.4, width * .8}, width * .36);
    paintShape(pen, colour("#5a4636"), kInk, ink);
  }
  // The sleeve or trouser leg is shorter than the limb, so that the hand or the shoe can be seen.
  const double length = std::hypot(to.x - from.x, to.y - from.y),
               share = 1 - width * .62 / std::max(length, .1);
  Point hem{from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share};
  for (bool rim : {true, false}) {
    cairo_move_to(pen, from.x, from.y);
    cairo_line_to(pen, hem.x, hem.y);
    strokeShape(pen, rim ? kInk : cloth, rim ? width + ink : width - ink);
  }
}

void paintTorso(cairo_t* pen, const Box& box, const Colour& shirt, Dress dress, double ink, bool back) {
  Face body{pen, box};
  auto cut = [&] { roundBox(pen, box, box.width * .38); };
  cut();
  fillShapeDown(pen, shirt.lighter(.1), shirt.darker(.04), box);
  cairo_save(pen);
  cut();
  cairo_clip(pen);
  auto triangle = [&](Point a, Point b, Point c, const Colour& fill) {
    for (Point at : {a, b, c}) cairo_line_to(pen, body.x(at.x), body.y(at.y));
    cairo_close_path(pen);
    paintShape(pen, fill, kInk.faded(.75), ink * .7);
  };
  if (back) {
    if (dress == Dress::Cook || dress == Dress::Apron) {  // the apron's bow
      cairo_move_to(pen, body.x(-1), body.y(.66));
      cairo_line_to(pen, body.x(1), body.y(.66));
      body.line(colour("later"), .07);
      for (double side : {-1.0, 1.0}) {
        body.oval(side * .2, .66, .17, .07);
        paintShape(pen, kWhite, kInk.faded(.6), ink * .6);
      }
    }
  } else if (dress == Dress::Cook) {
    for (double side : {-1.0, 1.0}) {
      for (double at : {.52, .74}) {
        body.oval(side * .26, at, .08, .038);
        fillShape(pen, kInk.faded(.7));
      }
    }
    triangle({-.46, .12}, {.46, .12}, {0, .46}, colour("spend"));
  } else if (dress == Dress::Suit || dress == Dress::Coat) {
    triangle({-.42, 0}, {.42, 0}, {0, .66}, dress == Dress::Suit ? kWhite : colour("sky"));
    if (dress == Dress::Suit) triangle({-.12, .2}, {.12, .2}, {0, .6}, colour("title"));
    cairo_move_to(pen, body.x(0), body.y(.66));
    cairo_line_to(pen, body.x(0), body.y(1));
    strokeShape(pen, kInk.faded(.6), ink * .7);
  } else if (dress == Dress::Dungarees || dress == Dress::Apron) {
    const Colour bib = dress == Dress::Apron ? colour("paper") : colour("#3f6fa8");
    for (double side : {-1.0, 1.0}) {
      cairo_move_to(pen, body.x(side * .46), body.y(.5));
      cairo_line_to(pen, body.x(side * .6), body.y(0));
    }
    body.line(bib, .13);
    body.block(-.62, .42, .62, 1.1, .08);
    paintShape(pen, bib, kInk.faded(.75), ink * .7);
    body.block(-.28, .62, .28, .84, .05);
    paintShape(pen, bib.darker(.08), kInk.faded(.5), ink * .6);
  } else if (dress == Dress::Robe) {
    cairo_move_to(pen, body.x(-1), body.y(.7));
    cairo_line_to(pen, body.x(1), body.y(.7));
    body.line(colour("gold"), .14);
  } else {  // a collar
    body.oval(0, .12, .5, .14);
    paintShape(pen, shirt.lighter(.35), kInk.faded(.5), ink * .6);
  }
  cairo_restore(pen);
  cut();
  strokeShape(pen, kInk, ink);
}

Dress dressOf(const Layer& layer, const Looks& looks) {
  return layer.has("apron") ? Dress::Apron : looks.dress;
}

void head(Layer& layer) {
  paintHead(layer.pen, looksOf(layer.word(0, "🙂")), layer.box, layer.has("back"));
}

void torso(Layer& layer) {
  paintTorso(layer.pen, layer.box.inset(1), layer.colourOf("shirt", "look"),
             dressOf(layer, looksOf(layer.word(0))), 1.8, layer.has("back"));
}

void arm(Layer& layer) {
  const Box box = layer.box.inset(1);
  const double width = box.width * .84;
  paintLimb(layer.pen, {box.midX(), box.y + width / 2}, {box.midX(), box.bottom() - width * .5}, width,
            layer.colourOf("shirt", "look").darker(.08), End::Hand, looksOf(layer.word(0)).tone, 1.7);
}

void leg(Layer& layer) {
  const Box box = layer.box.inset(1);
  const double width = box.width * .68;
  paintLimb(layer.pen, {box.midX(), box.y + width / 2}, {box.midX(), box.bottom() - width * .4}, width,
            layer.colourOf("trousers", "night"), End::Shoe, kTones[0], 1.7);
}

// Draws a standing person without arms and head.
void trunk(Layer& layer) {
  cairo_t* pen = layer.pen;
  const Looks looks = looksOf(layer.word(0));
  const double unit = layer.box.height / 56, x = layer.box.midX(), ground = layer.box.y + 50 * unit;
  ellipse(pen, {x - 19 * unit, ground - 7 * unit, 38 * unit, 9 * unit});
  fillShape(pen, kInk.faded(.2));
  for (double side : {-5.0, 5.0}) {
    paintLimb(pen, {x + side * unit, ground - 21 * unit}, {x + side * unit, ground - 7 * unit}, 9.5 * unit,
              layer.colourOf("trousers", "night"), End::Shoe, looks.tone, 1.7);
  }
  paintTorso(pen, {x - 14 * unit, ground - 48 * unit, 28 * unit, 30 * unit}, layer.colourOf("shirt", "look"),
             dressOf(layer, looks), 1.8, layer.has("back"));
}

// Draws only what a mood changes in a face. The result is laid over a picture of the same head.
void mood(Layer& layer) {
  cairo_t* pen = layer.pen;
  const Looks looks = looksOf(layer.word(0, "🙂"));
  const FaceShape shape = shapeOf(looks.face);
  cairo_push_group(pen);  // draws the head invisibly, to learn its place
  const Box head = drawHead(pen, looks, roomOfHead(looks, layer.box), Tint::None, {});
  cairo_pattern_destroy(cairo_pop_group(pen));
  const double wide = head.width / (shape.right - shape.left), middle = head.x + wide * (.5 - shape.left);
  const double unit = wide * shape.apart / 2, eyes = head.y + head.height / shape.chin * shape.eyes;
  const Colour skin = colour(looks.tone.skin), dark = colour("#3a2a24");
  auto patch = [&](double x, double y, double across, double high) {
    ellipse(pen,
            {middle + (x - across) * unit, eyes + (y - high) * unit, 2 * across * unit, 2 * high * unit});
    fillShape(pen, skin);
  };
  auto curve = [&](double x, double y, double across, double bend) {
    cairo_move_to(pen, middle + (x - across) * unit, eyes + y * unit);
    cairo_curve_to(pen, middle + (x - across * .5) * unit, eyes + (y + bend) * unit,
                   middle + (x + across * .5) * unit, eyes + (y + bend) * unit, middle + (x + across) * unit,
                   eyes + y * unit);
    strokeShape(pen, dark, unit * .17);
  };
  for (double side : {-1.0, 1.0}) {
    if (layer.has("cross")) {
      patch(side, -.6, .5, .2);
      cairo_move_to(pen, middle + side * 1.45 * unit, eyes - .85 * unit);
      cairo_line_to(pen, middle + side * .6 * unit, eyes - .42 * unit);
      strokeShape(pen, dark, unit * .2);
    } else {
      patch(side, 0, .37, .4);
      const bool glad = layer.has("glad");
      curve(side, glad ? .14 : .04, .32, glad ? -.46 : .2);
    }
  }
  if (layer.has("cross")) {
    patch(0, 1.24, .92, .42);
    curve(0, 1.45, .45, -.4);
  } else if (layer.has("glad")) {
    cairo_move_to(pen, middle - .72 * unit, eyes + 1.04 * unit);
    cairo_curve_to(pen, middle - .6 * unit, eyes + 2.04 * unit, middle + .6 * unit, eyes + 2.04 * unit,
                   middle + .72 * unit, eyes + 1.04 * unit);
    cairo_close_path(pen);
    paintShape(pen, colour("#a8342c"), dark, unit * .12);
  }
}

void person(Layer& layer) {
  cairo_t* pen = layer.pen;
  Looks looks = looksOf(layer.word(0, "🙂"));
  if (layer.has("cook")) {
    looks.hat = Hat::Cook;
    looks.dress = Dress::Cook;
  }
  const Box box = layer.box;
  const bool back = layer.has("back");
  const double rise = riseOf(looks.hat);
  const double side = std::min(box.width * .9, box.height * .53 / (1 + rise * .5));
  const double x = box.midX(), unit = side / 10, ink = std::max(1.1, unit * .17);
  const double ground = box.bottom() - unit * .7, chin = box.y + side * (1 + rise);
  Colour shirt = layer.colourOf("shirt", "look"), trousers = layer.colourOf("trousers", "night");
  ellipse(pen, {x - unit * 4.2, ground - unit * 1.1, unit * 8.4, unit * 1.8});
  fillShape(pen, kInk.faded(.2));
  Box body{x - unit * 2.5, chin - unit * 1.1, unit * 5, (ground - chin) * .66 + unit * 1.1};
  for (double s : {-1.0, 1.0}) {
    paintLimb(pen, {x + s * unit * 1.2, body.bottom() - unit * 1.2}, {x + s * unit * 1.3, ground - unit * .7},
              unit * 1.9, trousers, End::Shoe, looks.tone, ink);
  }
  for (double s : {-1.0, 1.0}) {
    paintLimb(pen, {x + s * unit * 2.1, body.y + unit * 1.7}, {x + s * unit * 3.4, body.bottom() - unit * .5},
              unit * 1.6, shirt.darker(.08), End::Hand, looks.tone, ink);
  }
  paintTorso(pen, body, shirt, dressOf(layer, looks), ink, back);
  paintHead(pen, looks, {x - side * .65, box.y, side * 1.3, chin - box.y}, back);
}

// Draws a person behind a table, with the hands on the table's edge.
void bust(Layer& layer) {
  cairo_t* pen = layer.pen;
  const Looks looks = looksOf(layer.word(0, "🙂"));
  const Box box = layer.box;
  const double side = std::min(box.width * .64, box.height * .74 / (1 + riseOf(looks.hat) * .8));
  const double x = box.midX(), ink = std::clamp(side * .016, 1.1, 3.);
  const double chin = box.y + side * (1 + riseOf(looks.hat));
  const Colour shirt = layer.colourOf("shirt", "look");
  cairo_save(pen);
  cairo_rectangle(pen, box.x, box.y, box.width, box.height);
  cairo_clip(pen);
  paintTorso(pen, {x - side * .5, chin - side * .1, side, side * .84}, shirt, dressOf(layer, looks), ink,
             false);
  for (double s : {-1.0, 1.0}) {
    for (bool rim : {true, false}) {
      cairo_move_to(pen, x + s * side * .46, chin + side * .12);
      cairo_curve_to(pen, x + s * side * .64, chin + side * .24, x + s * side * .62,
                     box.bottom() - side * .12, x + s * side * .36, box.bottom() + side * .02);
      strokeShape(pen, rim ? kInk : shirt.darker(.08), side * .24 + (rim ? ink : -ink));
    }
  }
  cairo_restore(pen);
  cairo_move_to(pen, x - side * .57, box.bottom());
  cairo_line_to(pen, x + side * .57, box.bottom());
  strokeShape(pen, kInk, ink);
  for (double s : {-1.0, 1.0}) {
    roundBox(pen, {x + s * side * .36 - side * .115, box.bottom() - side * .085, side * .23, side * .14},
             side * .07);
    paintShape(pen, colour(looks.tone.skin), kInk, ink);
    for (double finger : {-.03, .035}) {
      cairo_move_to(pen, x + s * side * .36 + side * finger, box.bottom());
      cairo_line_to(pen, x + s * side * .36 + side * finger, box.bottom() + side * .03);
    }
    strokeShape(pen, kInk.faded(.6), ink * .7);
  }
  paintHead(pen, looks, {x - side * .65, box.y, side * 1.3, chin - box.y}, false);
}

constexpr NamedWord kWords[] = {{"head", head},   {"torso", torso}, {"arm", arm},       {"leg", leg},
                                {"trunk", trunk}, {"mood", mood},   {"person", person}, {"bust", bust}};

}  // namespace

std::span<const NamedWord> peopleWords() { return kWords; }
