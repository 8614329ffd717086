// Points, sizes, rectangles, colours and transforms. Unless a comment says otherwise, lengths are points of
// the design resolution, the origin is at the lower left, and y grows upwards.
#pragma once

#include <cstdint>

struct Point {
  float x = 0;
  float y = 0;
  bool operator==(const Point&) const = default;
  Point operator+(const Point& p) const { return {x + p.x, y + p.y}; }
  Point operator-(const Point& p) const { return {x - p.x, y - p.y}; }
  Point operator*(float f) const { return {x * f, y * f}; }
  float distance(const Point& p) const;
};

struct Size {
  float width = 0;
  float height = 0;
  bool operator==(const Size&) const = default;
};

struct Rect {
  Point origin;
  Size size;
  Rect() = default;
  Rect(const Point& o, const Size& s) : origin(o), size(s) {}
  Rect(float x, float y, float width, float height) : origin{x, y}, size{width, height} {}
  bool operator==(const Rect&) const = default;
  float minX() const { return origin.x; }
  float minY() const { return origin.y; }
  float maxX() const { return origin.x + size.width; }
  float maxY() const { return origin.y + size.height; }
  bool contains(const Point& p) const;     // edges included
  bool intersects(const Rect& r) const;    // touching edges count
  Rect intersection(const Rect& r) const;  // width or height is 0 without an overlap
};

struct Color {
  uint8_t r = 255, g = 255, b = 255;
  bool operator==(const Color&) const = default;
};

struct ColorA {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  ColorA() = default;
  ColorA(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
      : r(red), g(green), b(blue), a(alpha) {}
  ColorA(const Color& c, uint8_t alpha = 255) : r(c.r), g(c.g), b(c.b), a(alpha) {}
  bool operator==(const ColorA&) const = default;
};

struct Transform {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  Point apply(const Point& p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // The box around the transformed rectangle.
  Rect apply(const Rect& r) const;
  // Applies `inner` first, then this transform.
  Transform operator*(const Transform& inner) const;
  Transform inverse() const;
};

enum class HAlign { Left, Center, Right };
enum class VAlign { Top, Center, Bottom };
