// A picture in memory, and the boxes and colours to draw with.
#pragma once

#include <cairo.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

constexpr double kPixelsPerPoint = 2;

struct Size {
  double width = 0;
  double height = 0;
};

struct Box {
  double x = 0, y = 0, width = 0, height = 0;

  double midX() const { return x + width / 2; }
  double midY() const { return y + height / 2; }
  double right() const { return x + width; }
  double bottom() const { return y + height; }
  Box inset(double by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
  Box moved(double dx, double dy) const { return {x + dx, y + dy, width, height}; }
  Box withoutTop(double by) const { return {x, y + by, width, height - by}; }
};

struct Colour {
  double red = 0, green = 0, blue = 0, alpha = 1;

  Colour mixed(const Colour& other, double share) const;
  Colour darker(double share) const { return mixed({0, 0, 0, alpha}, share); }
  Colour lighter(double share) const { return mixed({1, 1, 1, alpha}, share); }
  Colour faded(double newAlpha) const { return {red, green, blue, newAlpha}; }
};

// Finds a colour by name ("ink", "go", "card" ...) or "#rrggbb", optionally lighter or darker: "go+20",
// "wood-10". Returns false for an unknown name.
bool findColour(std::string_view name, Colour& colour);
Colour colour(std::string_view name);

// Pixels whose colours are multiplied by their alpha, and a pen that draws on them. The pen measures in
// points from the upper left corner.
class Picture {
 public:
  Picture() = default;
  explicit Picture(Size points);
  static Picture ofPixels(int width, int height);  // its pen draws in pixels

  int width() const { return surface_ ? cairo_image_surface_get_width(surface_.get()) : 0; }
  int height() const { return surface_ ? cairo_image_surface_get_height(surface_.get()) : 0; }
  cairo_surface_t* surface() const { return surface_.get(); }
  cairo_t* pen() const { return pen_.get(); }
  const uint32_t* row(int y) const;

  struct Area {
    int x = 0, y = 0, width = 0, height = 0;
  };
  // The smallest area with all visible pixels.
  Area visibleArea() const;

 private:
  struct Free {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* pen) const { cairo_destroy(pen); }
  };
  std::unique_ptr<cairo_surface_t, Free> surface_;
  std::unique_ptr<cairo_t, Free> pen_;
};

// The next three functions create missing folders, and report failures on stderr.
bool savePng(const Picture& picture, const std::filesystem::path& file);
bool saveTexture(const Picture& picture, const std::filesystem::path& file);  // ".pvr.ccz"
bool saveFile(const std::filesystem::path& file, std::string_view bytes);
std::string readFile(const std::filesystem::path& file);  // empty when the file does not exist
