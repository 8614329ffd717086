#include "Picture.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <sstream>
#include <vector>

namespace fs = std::filesystem;

namespace {

struct NamedColour {
  std::string_view name;
  int rgb;
};

constexpr NamedColour kColours[] = {
    {"ink", 0x3a2812},
    {"title", 0xb0452d},
    {"white", 0xffffff},
    {"black", 0x000000},
    // Colours of surfaces
    {"paper", 0xfff4dc},
    {"card", 0xfbe3b4},
    {"edge", 0xc98f4a},
    {"wood", 0xb9783b},
    {"darkwood", 0x8f5726},
    {"gold", 0xfbd66e},
    {"sky", 0xbfe6f5},
    {"night", 0x2f4a66},
    // Colours of buttons, by what a button does
    {"go", 0x6fae3d},
    {"spend", 0xe4573d},
    {"close", 0xe4573d},
    {"look", 0x4f9fd0},
    {"reward", 0xfbd66e},
    {"later", 0xb8ab98},
    // Colours of the world
    {"floor", 0xf2d9a8},
    {"floor2", 0xe6c58c},
    {"grass", 0xa7d676},
    {"grass2", 0x7fb84f},
    {"steel", 0x9db4c4},
    {"brick", 0xd9825b},
    {"soil", 0xa9713f},
    {"water", 0x6cc3e0},
    {"glass", 0xd6f1f7},
    {"leaf", 0x5c9c36},
    {"pink", 0xf4a7b9},
    {"purple", 0x9a77c7},
    {"orange", 0xf39a3d},
};

void append32(std::string& bytes, uint32_t value, bool bigEndian) {
  for (int i = 0; i < 4; i++) bytes += char(value >> (bigEndian ? 24 - 8 * i : 8 * i));
}

}  // namespace

Colour Colour::mixed(const Colour& other, double share) const {
  auto mix = [share](double a, double b) { return a + (b - a) * share; };
  return {mix(red, other.red), mix(green, other.green), mix(blue, other.blue), mix(alpha, other.alpha)};
}

bool findColour(std::string_view name, Colour& colour) {
  size_t sign = name.find_first_of("+-");
  if (sign != std::string_view::npos) {
    double share = std::atoi(std::string(name.substr(sign + 1)).c_str()) / 100.0;
    if (!findColour(name.substr(0, sign), colour)) return false;
    colour = name[sign] == '+' ? colour.lighter(share) : colour.darker(share);
    return true;
  }
  int rgb = -1;
  if (name.size() == 7 && name[0] == '#') {
    rgb = int(std::strtol(std::string(name.substr(1)).c_str(), nullptr, 16));
  }
  for (const NamedColour& known : kColours) {
    if (known.name == name) rgb = known.rgb;
  }
  if (rgb < 0) return false;
  colour = {(rgb >> 16) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0, 1};
  return true;
}

Colour colour(std::string_view name) {
  Colour found;
  findColour(name, found);
  return found;
}

Picture::Picture(Size points)
    : Picture(ofPixels(int(std::ceil(points.width * kPixelsPerPoint)),
                       int(std::ceil(points.height * kPixelsPerPoint)))) {
  cairo_scale(pen(), kPixelsPerPoint, kPixelsPerPoint);
}

Picture Picture::ofPixels(int width, int height) {
  Picture picture;
  picture.surface_.reset(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  picture.pen_.reset(cairo_create(picture.surface()));
  cairo_set_line_join(picture.pen(), CAIRO_LINE_JOIN_ROUND);
  cairo_set_line_cap(picture.pen(), CAIRO_LINE_CAP_ROUND);
  return picture;
}

const uint32_t* Picture::row(int y) const {
  cairo_surface_flush(surface());
  return reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface()) +
                                           ptrdiff_t(y) * cairo_image_surface_get_stride(surface()));
}

Picture::Area Picture::visibleArea() const {
  int left = width(), top = height(), right = 0, bottom = 0;
  for (int y = 0; y < height(); y++) {
    const uint32_t* pixels = row(y);
    for (int x = 0; x < width(); x++) {
      if (!(pixels[x] >> 24)) continue;
      left = std::min(left, x);
      right = std::max(right, x + 1);
      top = std::min(top, y);
      bottom = std::max(bottom, y + 1);
    }
  }
  if (right <= left) return {};
  return {left, top, right - left, bottom - top};
}

bool saveFile(const fs::path& file, std::string_view bytes) {
  fs::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  out.write(bytes.data(), std::streamsize(bytes.size()));
  out.close();
  if (!out) std::fprintf(stderr, "%s: cannot write\n", file.c_str());
  return bool(out);
}

std::string readFile(const fs::path& file) {
  std::ostringstream bytes;
  bytes << std::ifstream(file, std::ios::binary).rdbuf();
  return bytes.str();
}

bool savePng(const Picture& picture, const fs::path& file) {
  std::string png;
  auto append = [](void* to, const unsigned char* data, unsigned size) {
    static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), size);
    return CAIRO_STATUS_SUCCESS;
  };
  cairo_surface_write_to_png_stream(picture.surface(), append, &png);
  // The picture's density goes right behind the PNG header, which is 33 bytes long.
  std::string density = "pHYs";
  for (int axis = 0; axis < 2; axis++) append32(density, uint32_t(kPixelsPerPoint * 72 / 0.0254 + 0.5), true);
  density += '\1';  // the density is in pixels a metre
  std::string chunk;
  append32(chunk, uint32_t(density.size() - 4), true);
  chunk += density;
  append32(chunk, uint32_t(crc32(0, reinterpret_cast<const Bytef*>(density.data()), uInt(density.size()))),
           true);
  png.insert(33, chunk);
  return saveFile(file, png);
}

bool saveTexture(const Picture& picture, const fs::path& file) {
  std::string pvr;
  pvr.reserve(size_t(picture.width()) * size_t(picture.height()) * 4 + 52);
  append32(pvr, 0x03525650, false);
  append32(pvr, 2, false);  // the flag for colours that are multiplied by their alpha
  pvr += "rgba\x08\x08\x08\x08";
  const int rest[] = {0, 0, picture.height(), picture.width(), 1, 1, 1, 1, 0};
  for (int value : rest) append32(pvr, uint32_t(value), false);
  for (int y = 0; y < picture.height(); y++) {
    const uint32_t* pixels = picture.row(y);
    for (int x = 0; x < picture.width(); x++) {
      uint32_t argb = pixels[x];
      append32(pvr, (argb & 0xff00ff00) | (argb >> 16 & 255) | (argb & 255) << 16, false);
    }
  }
  std::vector<Bytef> packed(compressBound(uLong(pvr.size())));
  uLongf size = uLongf(packed.size());
  compress2(packed.data(), &size, reinterpret_cast<const Bytef*>(pvr.data()), uLong(pvr.size()), 3);
  std::string ccz = std::string("CCZ!\0\0\0\1\0\0\0\0", 12);
  append32(ccz, uint32_t(pvr.size()), true);
  ccz.append(reinterpret_cast<const char*>(packed.data()), size);
  return saveFile(file, ccz);
}
