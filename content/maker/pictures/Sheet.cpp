#include "Sheet.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>
#include <pugixml.hpp>
#include <sstream>

#include "engine/graphics/FreePlaces.h"

namespace {

constexpr int kGap = 2;

// Returns the area of a picture that the sheet needs. When a transparent border is cut off, one pixel of it
// stays, so that scaled frames have smooth edges.
Picture::Area cutOutOf(const Picture& picture) {
  Picture::Area whole{0, 0, picture.width(), picture.height()};
  Picture::Area visible = picture.visibleArea();
  if (!visible.width) return {0, 0, 1, 1};
  const int right = std::min(visible.x + visible.width + 1, whole.width);
  const int bottom = std::min(visible.y + visible.height + 1, whole.height);
  const int left = std::max(visible.x - 1, 0), top = std::max(visible.y - 1, 0);
  visible = {left, top, right - left, bottom - top};
  bool worthIt = visible.width * visible.height < whole.width * whole.height * 9 / 10;
  return worthIt ? visible : whole;
}

bool looksTheSame(const Picture& one, const Picture::Area& a, const Picture& other, const Picture::Area& b) {
  if (a.width != b.width || a.height != b.height) return false;
  for (int y = 0; y < a.height; y++) {
    const uint32_t* row = one.row(a.y + y) + a.x;
    if (!std::equal(row, row + a.width, other.row(b.y + y) + b.x)) return false;
  }
  return true;
}

std::string numbers(std::initializer_list<int> values) {
  std::string text;
  for (int value : values) text += (text.empty() ? "" : " ") + std::to_string(value);
  return text;
}

void addEntry(pugi::xml_node dict, const char* key, const char* kind, const std::string& value) {
  dict.append_child("key").text() = key;
  dict.append_child(kind).text() = value.c_str();
}

}  // namespace

Picture packPage(const std::vector<Frame>& frames, const std::vector<Picture::Area>& cutOuts,
                 std::vector<Size>& places) {
  std::vector<size_t> order(frames.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(),
                   [&](size_t a, size_t b) { return cutOuts[a].height > cutOuts[b].height; });
  // Frames that look the same share one place on the page.
  std::vector<size_t> twins(frames.size()), single;
  double area = 0;
  int widest = 64;
  for (size_t i : order) {
    const auto twin = std::find_if(single.begin(), single.end(), [&](size_t other) {
      return looksTheSame(frames[i].picture, cutOuts[i], frames[other].picture, cutOuts[other]);
    });
    twins[i] = twin == single.end() ? i : *twin;
    if (twins[i] != i) continue;
    single.push_back(i);
    area += double(cutOuts[i].width + kGap) * (cutOuts[i].height + kGap);
    widest = std::max(widest, cutOuts[i].width + kGap);
  }

  int width = 0, height = 0;
  for (double shape : {0.92, 0.98, 1.04, 1.1, 1.16}) {
    const int tryWidth = std::max(widest, int(std::sqrt(area) * shape));
    int bottom = 0;
    FreePlaces free(tryWidth, std::numeric_limits<int>::max());
    std::vector<Size> found(frames.size());
    for (size_t i : single) {
      const auto place = free.take(cutOuts[i].width + kGap, cutOuts[i].height + kGap);
      found[i] = {double(place->left + kGap), double(place->top + kGap)};
      bottom = std::max(bottom, place->top + place->height);
    }
    if (width && double(tryWidth) * bottom >= double(width) * height) continue;
    width = tryWidth;
    height = bottom;
    places = found;
  }
  for (size_t i = 0; i < frames.size(); i++) places[i] = places[twins[i]];

  Picture page = Picture::ofPixels(width + kGap, height + kGap);
  for (size_t i = 0; i < frames.size(); i++) {
    const Picture::Area& cut = cutOuts[i];
    cairo_set_source_surface(page.pen(), frames[i].picture.surface(), places[i].width - cut.x,
                             places[i].height - cut.y);
    // Draws one pixel more on each side, so that edges don't fade out when the frame is stretched.
    cairo_pattern_set_extend(cairo_get_source(page.pen()), CAIRO_EXTEND_PAD);
    cairo_rectangle(page.pen(), places[i].width - 1, places[i].height - 1, cut.width + 2, cut.height + 2);
    cairo_fill(page.pen());
  }
  return page;
}

bool saveSheet(const std::vector<Frame>& frames, const std::filesystem::path& plist) {
  std::vector<Picture::Area> cutOuts;
  for (const Frame& frame : frames) cutOuts.push_back(cutOutOf(frame.picture));
  std::vector<Size> places;
  Picture page = packPage(frames, cutOuts, places);

  pugi::xml_document document;
  pugi::xml_node root = document.append_child("plist");
  root.append_attribute("version") = "1.0";
  pugi::xml_node sheet = root.append_child("dict");
  addEntry(sheet, "scale", "real", std::to_string(int(kPixelsPerPoint)));
  sheet.append_child("key").text() = "frames";
  pugi::xml_node list = sheet.append_child("dict");
  for (size_t i = 0; i < frames.size(); i++) {
    const Picture::Area& cut = cutOuts[i];
    const Picture& picture = frames[i].picture;
    list.append_child("key").text() = frames[i].name.c_str();
    pugi::xml_node entry = list.append_child("dict");
    addEntry(entry, "rect", "string",
             numbers({int(places[i].width), int(places[i].height), cut.width, cut.height}));
    if (cut.width == picture.width() && cut.height == picture.height()) continue;
    addEntry(entry, "size", "string", numbers({picture.width(), picture.height()}));
    addEntry(entry, "offset", "string", numbers({cut.x, cut.y}));
  }
  std::ostringstream text;
  document.save(text, " ");
  std::filesystem::path texture = plist;
  return saveTexture(page, texture.replace_extension(".pvr.ccz")) && saveFile(plist, text.str());
}
