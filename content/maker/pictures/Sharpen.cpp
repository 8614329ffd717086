#include "Sharpen.h"

#include <vector>

namespace {

using Channels = float __attribute__((vector_size(16)));

Channels all(float value) { return Channels{value, value, value, value}; }
Channels least(Channels a, Channels b) { return a < b ? a : b; }
Channels most(Channels a, Channels b) { return a > b ? a : b; }
Channels size(Channels a) { return most(a, -a); }

// Returns the smaller of two slopes, or 0 when one rises and the other falls.
Channels smaller(Channels a, Channels b) {
  Channels least = size(a) < size(b) ? a : b;
  return a * b > all(0) ? least : all(0);
}

struct Field {
  int width, height;
  std::vector<Channels> values;

  template <typename Work>
  void changed(Field& to, Work work) const {
    to.values = values;
    for (int y = 1; y < height - 1; y++) {
      const Channels* row = &values[size_t(y) * size_t(width)];
      Channels* out = &to.values[size_t(y) * size_t(width)];
      for (int x = 1; x < width - 1; x++) out[x] = work(row + x, y * width + x);
    }
  }
};

Field blurred(const Field& from) {
  Field to = from;
  const int w = from.width;
  from.changed(to, [w](const Channels* p, int) {
    return (p[-w - 1] + p[-w + 1] + p[w - 1] + p[w + 1] + 2 * (p[-w] + p[-1] + p[1] + p[w]) + 4 * p[0]) / 16;
  });
  return to;
}

// Sharpens edges: makes their dark sides darker and their light sides lighter.
Field steepened(const Field& from) {
  Field soft = blurred(from), to = from;
  const int w = from.width;
  from.changed(to, [&soft, w](const Channels* p, int index) {
    const Channels* s = &soft.values[size_t(index)];
    Channels sx = (s[1] - s[-1]) / 2, sy = (s[w] - s[-w]) / 2;
    Channels xx = s[1] - 2 * s[0] + s[-1], yy = s[w] - 2 * s[0] + s[-w];
    Channels xy = (s[w + 1] - s[w - 1] - s[-w + 1] + s[-w - 1]) / 4;
    // `bend` says how fast the slope changes across an edge.
    Channels bend = (xx * sx * sx + 2 * xy * sx * sy + yy * sy * sy) / (sx * sx + sy * sy + 0.01f);
    Channels gx = size(smaller(p[1] - p[0], p[0] - p[-1])), gy = size(smaller(p[w] - p[0], p[0] - p[-w]));
    Channels slope = most(gx, gy) + 0.41f * least(gx, gy);
    return p[0] - 0.45f * slope * least(most(bend / 1.5f, all(-1)), all(1));
  });
  return to;
}

}  // namespace

Picture enlargedDrawing(const Picture& small, int times) {
  Picture large = Picture::ofPixels(small.width() * times, small.height() * times);
  cairo_scale(large.pen(), times, times);
  cairo_set_source_surface(large.pen(), small.surface(), 0, 0);
  cairo_pattern_set_filter(cairo_get_source(large.pen()), CAIRO_FILTER_BILINEAR);
  cairo_paint(large.pen());
  cairo_surface_flush(large.surface());

  unsigned char* pixels = cairo_image_surface_get_data(large.surface());
  size_t count = size_t(large.width()) * size_t(large.height());
  Field field{large.width(), large.height(), std::vector<Channels>(count)};
  for (size_t i = 0; i < count; i++, pixels += 4) {
    field.values[i] = Channels{float(pixels[0]), float(pixels[1]), float(pixels[2]), float(pixels[3])};
  }
  for (int round = 0; round < times * 2; round++) field = blurred(field);  // smooths slanted edges
  for (int round = 0; round < times * 5 / 2; round++) field = steepened(field);
  field = blurred(field);
  pixels -= count * 4;
  for (size_t i = 0; i < count; i++, pixels += 4) {
    Channels value = field.values[i];
    // Cairo keeps colours multiplied by their alpha, so none may be greater than the alpha.
    Channels rounded = most(least(value, all(value[3])), all(0)) + 0.5f;
    for (int channel = 0; channel < 4; channel++) pixels[channel] = uint8_t(rounded[channel]);
  }
  cairo_surface_mark_dirty(large.surface());
  return large;
}
