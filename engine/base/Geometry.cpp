#include "engine/base/Geometry.h"

#include <algorithm>
#include <cmath>

float Point::distance(const Point& p) const { return std::hypot(p.x - x, p.y - y); }

bool Rect::contains(const Point& p) const {
  return p.x >= minX() && p.x <= maxX() && p.y >= minY() && p.y <= maxY();
}

bool Rect::intersects(const Rect& r) const {
  return minX() <= r.maxX() && r.minX() <= maxX() && minY() <= r.maxY() && r.minY() <= maxY();
}

Rect Rect::intersection(const Rect& r) const {
  const float left = std::max(minX(), r.minX()), right = std::min(maxX(), r.maxX());
  const float bottom = std::max(minY(), r.minY()), top = std::min(maxY(), r.maxY());
  if (right < left || top < bottom) return {left, bottom, 0, 0};
  return {left, bottom, right - left, top - bottom};
}

Rect Transform::apply(const Rect& r) const {
  const Point origin = apply(r.origin);
  const float wx = a * r.size.width, wy = b * r.size.width, hx = c * r.size.height, hy = d * r.size.height;
  const float left = std::min(wx, 0.f) + std::min(hx, 0.f), right = std::max(wx, 0.f) + std::max(hx, 0.f);
  const float bottom = std::min(wy, 0.f) + std::min(hy, 0.f), top = std::max(wy, 0.f) + std::max(hy, 0.f);
  return {origin.x + left, origin.y + bottom, right - left, top - bottom};
}

Transform Transform::operator*(const Transform& inner) const {
  return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
          b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
}

Transform Transform::inverse() const {
  const double determinant = double(a) * d - double(b) * c;
  if (determinant == 0) return {0, 0, 0, 0, 0, 0};
  const double f = 1 / determinant;
  return {float(d * f),
          float(-b * f),
          float(-c * f),
          float(a * f),
          float((double(c) * ty - double(d) * tx) * f),
          float((double(b) * tx - double(a) * ty) * f)};
}
