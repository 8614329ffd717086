// A layer that draws straight lines and dots.
#pragma once

#include <vector>

#include "engine/scene/Layer.h"

struct DLine {
  Point from, to;
  float width = 1;
  float r = 0, g = 0, b = 0;  // 0 to 255
};

struct DPoint {
  Point position;
  float width = 1;
  float r = 0, g = 0, b = 0;
};

class DrawLayer : public Layer {
 public:
  static DrawLayer* create();  // as large as the screen
  static DrawLayer* create(float width, float height);
  static DrawLayer* create(const Size& size) { return create(size.width, size.height); }
  using Layer::init;
  bool init(float width, float height);

  void appendLine(const Point& from, const Point& to, float width, const Color& color);
  void appendLine(const Point& from, const Point& to, float width, float r, float g, float b);
  void appendPoint(float x, float y, float width, const Color& color) { appendPoint({x, y}, width, color); }
  void appendPoint(float x, float y, float width, float r, float g, float b) {
    appendPoint({x, y}, width, r, g, b);
  }
  void appendPoint(const Point& position, float width, float r, float g, float b);
  void appendPoint(const Point& position, float width, const Color& color);

  void setLineColor(int index, float r, float g, float b);
  void setLineColor(int index, const Color& color) { setLineColor(index, color.r, color.g, color.b); }
  void clear();

  void draw(Renderer& renderer, const Transform& world) override;

 private:
  std::vector<DLine> lines_;
  std::vector<DPoint> points_;
};
