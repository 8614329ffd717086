#include "IsoScene.h"

#include <algorithm>
#include <cmath>

#include "Drawing.h"

namespace {

constexpr double kRise = 0.6;  // the drawn height of a cube's upright edge, in tile widths

Size project(const IsoPoint& point) {
  return {(point.x - point.y) / 2, (point.x + point.y) / 4 - point.up * kRise};
}

void face(cairo_t* pen, std::initializer_list<IsoPoint> corners, const Colour& colour, double line) {
  for (const IsoPoint& corner : corners) {
    Size at = project(corner);
    cairo_line_to(pen, at.width, at.height);
  }
  cairo_close_path(pen);
  // Without an outline a thin line of the same colour closes the gaps between faces.
  paintShape(pen, colour, line > 0 ? colour.mixed(::colour("ink"), 0.85) : colour, line > 0 ? line : 0.004);
}

void paintBlock(cairo_t* pen, const IsoPart& part, double line) {
  const IsoPoint &a = part.from, &b = part.to;
  if (b.up > a.up) {
    face(pen, {{a.x, b.y, a.up}, {b.x, b.y, a.up}, {b.x, b.y, b.up}, {a.x, b.y, b.up}}, part.side, line);
    face(pen, {{b.x, a.y, a.up}, {b.x, b.y, a.up}, {b.x, b.y, b.up}, {b.x, a.y, b.up}},
         part.side.darker(part.shade), line);
  }
  face(pen, {{a.x, a.y, b.up}, {b.x, a.y, b.up}, {b.x, b.y, b.up}, {a.x, b.y, b.up}}, part.top, line);
}

void paintDisc(cairo_t* pen, const IsoPart& part, double line) {
  double radius = (part.to.x - part.from.x) / 2 * std::sqrt(0.5);
  Size middle = project({(part.from.x + part.to.x) / 2, (part.from.y + part.to.y) / 2, part.to.up});
  Box lid{middle.width - radius, middle.height - radius / 2, radius * 2, radius};
  double thick = (part.to.up - part.from.up) * kRise;
  auto body = [&](double lower) {
    cairo_new_sub_path(pen);
    cairo_save(pen);
    cairo_translate(pen, middle.width, middle.height);
    cairo_scale(pen, 1, 0.5);
    cairo_arc(pen, 0, lower * 2, radius, 0, M_PI);
    cairo_arc(pen, 0, 0, radius, M_PI, 2 * M_PI);
    cairo_restore(pen);
    cairo_close_path(pen);
  };
  body(thick);
  paintShape(pen, part.side.darker(0.1), colour("ink"), line);
  ellipse(pen, lid);
  paintShape(pen, part.top, colour("ink"), line);
}

void paintLean(cairo_t* pen, const IsoPart& part, double line) {
  const IsoPoint &a = part.from, &b = part.to;
  face(pen, {{a.x, b.y, a.up}, {b.x, b.y, a.up}, {a.x, b.y, b.up}}, part.side.darker(part.shade), line);
  face(pen, {{a.x, a.y, b.up}, {b.x, a.y, a.up}, {b.x, b.y, a.up}, {a.x, b.y, b.up}}, part.top, line);
}

// Draws the edges of the shingles on a side of a roof; the first two corners are those of its eaves.
void paintShingles(cairo_t* pen, const IsoPoint& left, const IsoPoint& right, const IsoPoint& ridge,
                   double line) {
  if (line <= 0) return;
  constexpr int kRows = 5;
  for (int row = 1; row < kRows; row++) {
    const double part = double(row) / kRows;
    const IsoPoint up{(ridge.x - right.x) * part, (ridge.y - right.y) * part, (ridge.up - right.up) * part};
    const Size from = project({left.x + up.x, left.y + up.y, left.up + up.up});
    const Size to = project({right.x + up.x, right.y + up.y, right.up + up.up});
    cairo_move_to(pen, from.width, from.height);
    cairo_line_to(pen, to.width, to.height);
  }
  strokeShape(pen, colour("ink").faded(.2), line * .8);
}

void paintRoof(cairo_t* pen, const IsoPart& part, double line) {
  const IsoPoint &a = part.from, &b = part.to;
  if (part.ridgeAlongX) {
    double middle = (a.y + b.y) / 2;
    face(pen, {{a.x, a.y, a.up}, {b.x, a.y, a.up}, {b.x, middle, b.up}, {a.x, middle, b.up}},
         part.top.darker(0.1), line);
    face(pen, {{b.x, a.y, a.up}, {b.x, b.y, a.up}, {b.x, middle, b.up}}, part.side.darker(part.shade), line);
    face(pen, {{a.x, b.y, a.up}, {b.x, b.y, a.up}, {b.x, middle, b.up}, {a.x, middle, b.up}}, part.top, line);
    paintShingles(pen, {a.x, b.y, a.up}, {b.x, b.y, a.up}, {b.x, middle, b.up}, line);
  } else {
    double middle = (a.x + b.x) / 2;
    face(pen, {{a.x, a.y, a.up}, {a.x, b.y, a.up}, {middle, b.y, b.up}, {middle, a.y, b.up}}, part.top, line);
    face(pen, {{a.x, b.y, a.up}, {b.x, b.y, a.up}, {middle, b.y, b.up}}, part.side, line);
    face(pen, {{b.x, a.y, a.up}, {b.x, b.y, a.up}, {middle, b.y, b.up}, {middle, a.y, b.up}},
         part.top.darker(0.12), line);
    paintShingles(pen, {b.x, b.y, a.up}, {b.x, a.y, a.up}, {middle, a.y, b.up}, line);
  }
}

// Darkens the ground around the parts, but not beyond the near corner of the ground, where the picture ends.
void paintShadows(cairo_t* pen, const std::vector<IsoPart>& parts, const IsoPoint& corner) {
  constexpr double kReach = .22, kAlpha = .11;
  for (double reach : {kReach, kReach / 2}) {
    cairo_push_group(pen);
    for (const IsoPart& part : parts) {
      if (part.kind == IsoPart::Standing) continue;
      const IsoPoint &a = part.from, &b = part.to;
      const double out = reach * std::min(b.up, 1.);
      const IsoPoint near{std::min(b.x + out, corner.x), std::min(b.y + out, corner.y)};
      face(pen, {{a.x, a.y}, {b.x + out, a.y - out}, near, {a.x - out, b.y + out}}, colour("ink"), 0);
    }
    cairo_pop_group_to_source(pen);
    cairo_paint_with_alpha(pen, kAlpha);
  }
}

Box standingBox(const IsoPart& part) {
  Size foot = project({(part.from.x + part.to.x) / 2, (part.from.y + part.to.y) / 2, part.from.up});
  return {foot.width - part.size / 2, foot.height - part.size, part.size, part.size};
}

bool isBehind(const IsoPart& a, const IsoPart& b) {
  constexpr double kTouch = 1e-6;
  if (a.to.up <= b.from.up + kTouch) return true;
  if (b.to.up <= a.from.up + kTouch) return false;
  return a.to.x <= b.from.x + kTouch || a.to.y <= b.from.y + kTouch;
}

}  // namespace

void IsoScene::setGround(Size tiles, int direction) {
  tiles_ = tiles;
  direction_ = direction & 3;
}

IsoPoint IsoScene::turned(IsoPoint point) const {
  Size tiles = tiles_;
  for (int i = 0; i < direction_; i++) {
    point = {tiles.height - point.y, point.x, point.up};
    std::swap(tiles.width, tiles.height);
  }
  return point;
}

void IsoScene::add(IsoPart part) {
  IsoPoint a = turned(part.from), b = turned(part.to);
  a.up *= heightFactor_;
  b.up *= heightFactor_;
  part.from = {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.up, b.up)};
  part.to = {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.up, b.up)};
  if (direction_ % 2) part.ridgeAlongX = !part.ridgeAlongX;
  parts_.push_back(part);
}

Box IsoScene::extent() const {
  double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
  auto include = [&](double x, double y) {
    left = std::min(left, x);
    right = std::max(right, x);
    top = std::min(top, y);
    bottom = std::max(bottom, y);
  };
  for (const IsoPart& part : parts_) {
    if (part.kind == IsoPart::Standing) {
      Box box = standingBox(part);
      include(box.x, box.y);
      include(box.right(), box.bottom());
      continue;
    }
    for (int corner = 0; corner < 8; corner++) {
      Size at = project({corner & 1 ? part.from.x : part.to.x, corner & 2 ? part.from.y : part.to.y,
                         corner & 4 ? part.from.up : part.to.up});
      include(at.width, at.height);
    }
  }
  return {left, top, right - left, bottom - top};
}

void IsoScene::paint(cairo_t* pen, const Box& box, bool grey) {
  // Sorts the parts from far to near.
  std::vector<IsoPart> order;
  std::vector<IsoPart> left = std::move(parts_);
  parts_ = left;
  while (!left.empty()) {
    auto next = std::find_if(left.begin(), left.end(), [&](const IsoPart& part) {
      return std::none_of(left.begin(), left.end(), [&](const IsoPart& other) {
        return &other != &part && isBehind(other, part) && !isBehind(part, other);
      });
    });
    if (next == left.end()) next = left.begin();
    order.push_back(*next);
    left.erase(next);
  }

  cairo_save(pen);
  double tileWidth = tileWidth_;
  bool turned = direction_ % 2;
  IsoPoint front{turned ? tiles_.height : tiles_.width, turned ? tiles_.width : tiles_.height, 0};
  if (tileWidth > 0) {
    Size corner = project(front), middle = project({front.x / 2, front.y / 2, 0});
    cairo_translate(pen, box.midX() - middle.width * tileWidth, box.bottom() - corner.height * tileWidth);
  } else {
    constexpr double kMargin = 1.5;
    Box all = extent();
    tileWidth = std::min((box.width - 2 * kMargin) / all.width, (box.height - 2 * kMargin) / all.height);
    cairo_translate(pen, box.midX() - all.midX() * tileWidth,
                    box.bottom() - kMargin - all.bottom() * tileWidth);
  }
  cairo_scale(pen, tileWidth, tileWidth);
  if (shadow_) paintShadows(pen, order, front);
  for (const IsoPart& part : order) {
    double line = outlines_ * part.line / tileWidth;
    if (part.kind == IsoPart::Block) paintBlock(pen, part, line);
    if (part.kind == IsoPart::Disc) paintDisc(pen, part, line);
    if (part.kind == IsoPart::Roof) paintRoof(pen, part, line);
    if (part.kind == IsoPart::Lean) paintLean(pen, part, line);
    if (part.kind == IsoPart::Standing) {
      if (part.shadow) groundShadow(pen, standingBox(part));
      if (line > 0)
        outlineEmoji(pen, part.emoji, standingBox(part), true, std::min(line * .75, part.size * .04),
                     colour("ink"));
      drawEmoji(pen, part.emoji, standingBox(part), true, grey ? Tint::Grey : Tint::None);
    }
  }
  cairo_restore(pen);
  parts_.clear();
}
