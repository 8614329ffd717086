// Makes one picture that shows all frames of sprite sheets, or other pictures, each with its name:
//   contactsheet OUT.png SHEET.plist|PICTURE.png ...
#include <zlib.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>
#include <utility>
#include <vector>

#include "pictures/Drawing.h"

namespace fs = std::filesystem;

namespace {

constexpr int kWidth = 1400;
constexpr int kGap = 14;
constexpr int kNameHeight = 16;

struct Shown {
  std::string name;
  Picture picture;
};

Picture loadTexture(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  std::string packed((std::istreambuf_iterator<char>(in)), {});
  if (packed.size() < 16) return {};
  uint32_t length = 0;
  for (int i = 12; i < 16; i++) length = length << 8 | uint8_t(packed[size_t(i)]);
  std::vector<uint8_t> pvr(length);
  uLongf size = length;
  if (uncompress(pvr.data(), &size, reinterpret_cast<const Bytef*>(packed.data()) + 16, packed.size() - 16))
    return {};
  uint32_t head[13];
  std::memcpy(head, pvr.data(), sizeof head);
  int height = int(head[6]), width = int(head[7]);
  Picture picture = Picture::ofPixels(width, height);
  uint8_t* to = cairo_image_surface_get_data(picture.surface());
  const uint8_t* from = pvr.data() + 52 + head[12];
  for (int i = 0; i < width * height; i++, to += 4, from += 4) {
    std::reverse_copy(from, from + 3, to);
    to[3] = from[3];
  }
  cairo_surface_mark_dirty(picture.surface());
  return picture;
}

Picture copyOf(cairo_surface_t* from, int x, int y, int width, int height, int offsetX, int offsetY,
               Size whole) {
  Picture picture = Picture::ofPixels(int(whole.width), int(whole.height));
  cairo_set_source_surface(picture.pen(), from, offsetX - x, offsetY - y);
  cairo_rectangle(picture.pen(), offsetX, offsetY, width, height);
  cairo_fill(picture.pen());
  return picture;
}

void addSheet(const fs::path& plist, std::vector<Shown>& shown) {
  pugi::xml_document document;
  if (!document.load_file(plist.c_str())) return;
  Picture page = loadTexture(fs::path(plist).replace_extension(".pvr.ccz"));
  pugi::xml_node frames = document.child("plist").child("dict").child("dict");
  for (pugi::xml_node key : frames.children("key")) {
    int x = 0, y = 0, width = 0, height = 0, offsetX = 0, offsetY = 0;
    Size whole;
    for (pugi::xml_node entry : key.next_sibling("dict").children("key")) {
      const char* value = entry.next_sibling().text().get();
      if (entry.text().get() == std::string("rect"))
        std::sscanf(value, "%d %d %d %d", &x, &y, &width, &height);
      if (entry.text().get() == std::string("size"))
        std::sscanf(value, "%lf %lf", &whole.width, &whole.height);
      if (entry.text().get() == std::string("offset")) std::sscanf(value, "%d %d", &offsetX, &offsetY);
    }
    if (!whole.width) whole = {double(width), double(height)};
    shown.push_back({key.text().get(), copyOf(page.surface(), x, y, width, height, offsetX, offsetY, whole)});
  }
}

void addPng(const fs::path& file, std::vector<Shown>& shown) {
  cairo_surface_t* png = cairo_image_surface_create_from_png(file.c_str());
  int width = cairo_image_surface_get_width(png), height = cairo_image_surface_get_height(png);
  if (width > 0) {
    Size whole{double(width), double(height)};
    shown.push_back({file.filename(), copyOf(png, 0, 0, width, height, 0, 0, whole)});
  }
  cairo_surface_destroy(png);
}

void chequer(const Picture& picture) {
  for (int y = 0; y < picture.height(); y += 16) {
    for (int x = 0; x < picture.width(); x += 16) {
      cairo_rectangle(picture.pen(), x, y, 16, 16);
      fillShape(picture.pen(), (x + y) / 16 % 2 ? colour("#88909a") : colour("#9aa2ac"));
    }
  }
}

int shownSize(int pixels) { return int(pixels / kPixelsPerPoint + 0.5); }

// Arranges the pictures in rows and returns the height of the sheet. Draws the pictures unless `on` is null.
int arrange(const std::vector<Shown>& shown, const Picture* on) {
  int x = kGap, y = kGap, shelf = 0;
  TextLook look{.size = 10, .fill = colour("black"), .bold = false};
  for (const Shown& one : shown) {
    int height = shownSize(one.picture.height());
    int width = std::max(shownSize(one.picture.width()), int(textSize(one.name, look).width));
    if (x + width + kGap > kWidth && x > kGap) {
      x = kGap;
      y += std::exchange(shelf, 0) + kGap;
    }
    if (on) {
      cairo_save(on->pen());
      cairo_translate(on->pen(), x, y);
      cairo_scale(on->pen(), 1 / kPixelsPerPoint, 1 / kPixelsPerPoint);
      cairo_set_source_surface(on->pen(), one.picture.surface(), 0, 0);
      cairo_paint(on->pen());
      cairo_restore(on->pen());
      drawTextAt(on->pen(), one.name, x, y + height + 12, look);
    }
    x += width + kGap;
    shelf = std::max(shelf, height + kNameHeight);
  }
  return y + shelf + kGap;
}

}  // namespace

int main(int argc, char** argv) {
  std::vector<Shown> shown;
  for (int i = 2; i < argc; i++) {
    fs::path file = argv[i];
    if (file.extension() == ".plist") {
      addSheet(file, shown);
    } else {
      addPng(file, shown);
    }
  }
  if (shown.empty()) {
    std::fprintf(stderr, "usage: contactsheet OUT.png SHEET.plist|PICTURE.png ...\n");
    return 2;
  }
  Picture sheet = Picture::ofPixels(kWidth, arrange(shown, nullptr));
  chequer(sheet);
  arrange(shown, &sheet);
  return savePng(sheet, argv[1]) ? 0 : 1;
}
