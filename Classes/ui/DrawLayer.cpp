#include "ui/DrawLayer.h"

#include <algorithm>

#include "engine/graphics/Renderer.h"

namespace {

template <class Entry>
ColorA colorOf(const Entry& entry) {
  auto part = [](float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f)); };
  return {part(entry.r), part(entry.g), part(entry.b)};
}

template <class Entry, class Change>
void change(std::vector<Entry>& entries, int index, Change change) {
  if (index >= 0 && index < static_cast<int>(entries.size())) change(entries[index]);
}

}  // namespace

DrawLayer* DrawLayer::create() { return make<DrawLayer>(); }
DrawLayer* DrawLayer::create(float width, float height) { return make<DrawLayer>(width, height); }

bool DrawLayer::init(float width, float height) {
  if (!Layer::init()) return false;
  setContentSize({width, height});
  return true;
}

void DrawLayer::appendLine(const Point& from, const Point& to, float width, const Color& color) {
  appendLine(from, to, width, color.r, color.g, color.b);
}
void DrawLayer::appendLine(const Point& from, const Point& to, float width, float r, float g, float b) {
  lines_.push_back({from, to, width, r, g, b});
}
void DrawLayer::appendPoint(const Point& position, float width, const Color& color) {
  appendPoint(position, width, color.r, color.g, color.b);
}
void DrawLayer::appendPoint(const Point& position, float width, float r, float g, float b) {
  points_.push_back({position, width, r, g, b});
}

void DrawLayer::setLineColor(int index, float r, float g, float b) {
  change(lines_, index, [=](DLine& line) { line = {line.from, line.to, line.width, r, g, b}; });
}

void DrawLayer::clear() {
  lines_.clear();
  points_.clear();
}

void DrawLayer::draw(Renderer& renderer, const Transform& world) {
  for (const DLine& line : lines_) renderer.line(line.from, line.to, line.width, world, colorOf(line));
  for (const DPoint& point : points_) renderer.dot(point.position, point.width, world, colorOf(point));
}
