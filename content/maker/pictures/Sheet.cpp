#include "Sheet.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <pugixml.hpp>
#include <sstream>

namespace {

constexpr int kGap = 2;

// Only a frame with a wide clear border is cut down: the others keep their plain rectangle.
Picture::Area cutOutOf(const Picture& picture) {
  Picture::Area whole{0, 0, picture.width(), picture.height()};
  Picture::Area visible = picture.visibleArea();
  if (!visible.width) return {0, 0, 1, 1};
  bool worthIt = visible.width * visible.height < whole.width * whole.height * 7 / 10;
  return worthIt ? visible : whole;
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
  double area = 0;
  int width = 64;
  for (const Picture::Area& cut : cutOuts) {
    area += double(cut.width + kGap) * (cut.height + kGap);
    width = std::max(width, cut.width + 2 * kGap);
  }
  width = std::max(width, int(std::sqrt(area * 1.1)));

  // Shelves: the tallest first, each row as high as its first frame.
  places.assign(frames.size(), {});
  int x = kGap, y = kGap, shelf = 0;
  for (size_t i : order) {
    if (x + cutOuts[i].width + kGap > width) x = kGap, y += shelf + kGap, shelf = 0;
    places[i] = {double(x), double(y)};
    x += cutOuts[i].width + kGap;
    shelf = std::max(shelf, cutOuts[i].height);
  }
  Picture page = Picture::ofPixels(width, y + shelf + kGap);
  for (size_t i = 0; i < frames.size(); i++) {
    const Picture::Area& cut = cutOuts[i];
    cairo_set_source_surface(page.pen(), frames[i].picture.surface(), places[i].width - cut.x,
                             places[i].height - cut.y);
    // The edge goes on for a pixel: a frame that is stretched would fade out there.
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
