#include <algorithm>
#include <cstdio>
#include <map>

#include "MotionSteps.h"
#include "TextFile.h"
#include "pictures/PictureList.h"
#include "pictures/Recipe.h"

namespace {

constexpr double kGap = 2;  // points between two tiles in the PNG file of a map's tiles

struct Tile {
  char letter = 0;
  std::string where, recipe;
};

struct MapLayer {
  std::string name;
  char edge = 0;  // 'x': has tiles only where x is 0, 'y': only where y is 0
  std::vector<std::string> rows;
};

struct Map {
  std::string path;
  Size tiles, tile;
  Size picture;  // the size of each tile's picture
  Size offset;   // from a tile's lower left corner to that of its picture; y runs down
  std::vector<Tile> letters;
  std::vector<MapLayer> layers;
};

class Reader {
 public:
  explicit Reader(std::vector<Map>& maps) : maps_(maps) {}

  bool read(const TextLine& line) {
    auto words = splitWords(line.text);
    if (words[0] == "map") return readMap(line, words);
    if (maps_.empty()) return line.refuse("a map comes first");
    Map& map = maps_.back();
    if (line.indented) {
      if (map.layers.empty()) return line.refuse("a layer comes first");
      map.layers.back().rows.push_back(line.text);
      return true;
    }
    if (words[0] == "pictures" && words.size() == 3 &&
        readPair(words[1], 'x', map.picture.width, map.picture.height) &&
        readPair(words[2], ',', map.offset.width, map.offset.height)) {
      return true;
    }
    if (words[0] == "tile" && words.size() > 2 && words[1].size() == 1) {
      map.letters.push_back({words[1][0], line.where, line.text.substr(7)});
      return true;
    }
    if (words[0] == "layer" && words.size() > 1) {
      map.layers.push_back({words[1], words.size() > 2 ? words[2][0] : '\0', {}});
      return true;
    }
    return line.refuse("not understood");
  }

 private:
  bool readMap(const TextLine& line, const std::vector<std::string>& words) {
    Map map;
    if (words.size() != 4 || !readPair(words[2], 'x', map.tiles.width, map.tiles.height) ||
        !readPair(words[3], 'x', map.tile.width, map.tile.height)) {
      return line.refuse("a map is like: map folder/name.tmx 44x44 48x24");
    }
    map.path = packagePath(words[1]);
    map.picture = map.tile;
    maps_.push_back(map);
    return true;
  }

  std::vector<Map>& maps_;
};

bool savePictures(const MakerPaths& paths, const Map& map, const std::string& file) {
  double step = map.picture.width + kGap;
  Picture all({step * static_cast<double>(map.letters.size()), map.picture.height});
  for (size_t i = 0; i < map.letters.size(); ++i) {
    std::string problem;
    Picture tile = paintRecipe(map.letters[i].recipe, map.picture, {}, problem);
    if (!problem.empty()) {
      std::fprintf(stderr, "%s: %s\n", map.letters[i].where.c_str(), problem.c_str());
      return false;
    }
    cairo_save(all.pen());
    cairo_scale(all.pen(), 1 / kPixelsPerPoint, 1 / kPixelsPerPoint);
    cairo_set_source_surface(all.pen(), tile.surface(), step * static_cast<double>(i) * kPixelsPerPoint, 0);
    cairo_paint(all.pen());
    cairo_restore(all.pen());
  }
  return savePng(all, paths.out / file);
}

std::string tilesOf(const Map& map, const MapLayer& layer) {
  std::string csv;
  int width = static_cast<int>(map.tiles.width), height = static_cast<int>(map.tiles.height);
  for (int y = 0; y < height; ++y) {
    const std::string& row = layer.rows[static_cast<size_t>(y) % layer.rows.size()];
    for (int x = 0; x < width; ++x) {
      bool empty = (layer.edge == 'x' && x > 0) || (layer.edge == 'y' && y > 0);
      char letter = row[static_cast<size_t>(x) % row.size()];
      auto tile = std::find_if(map.letters.begin(), map.letters.end(),
                               [&](const Tile& t) { return t.letter == letter; });
      csv += std::to_string(empty || tile == map.letters.end() ? 0 : tile - map.letters.begin() + 1);
      csv += x + 1 < width || y + 1 < height ? "," : "";
    }
    csv += "\n";
  }
  return csv;
}

bool saveMap(const MakerPaths& paths, const Map& map) {
  std::string picture = std::filesystem::path(map.path).replace_extension(".png").string();
  if (!savePictures(paths, map, picture)) return false;
  auto whole = [](double number) { return std::to_string(static_cast<int>(number)); };
  auto extent = [&](const char* a, double x, const char* b, double y) {
    return std::string(" ") + a + "=\"" + whole(x) + "\" " + b + "=\"" + whole(y) + "\"";
  };
  std::string size = extent("width", map.tiles.width, "height", map.tiles.height);
  double wide = (map.picture.width + kGap) * static_cast<double>(map.letters.size());
  std::string text =
      "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<map version=\"1.0\" orientation=\"isometric\"" + size +
      extent("tilewidth", map.tile.width, "tileheight", map.tile.height) +
      ">\n <tileset firstgid=\"1\" name=\"tiles\"" +
      extent("tilewidth", map.picture.width, "tileheight", map.picture.height) + " spacing=\"" + whole(kGap) +
      "\">\n  <tileoffset" + extent("x", map.offset.width, "y", map.offset.height) +
      "/>\n  <image source=\"" + std::filesystem::path(picture).filename().string() + "\"" +
      extent("width", wide, "height", map.picture.height) + "/>\n </tileset>\n";
  for (const MapLayer& layer : map.layers) {
    text += " <layer name=\"" + layer.name + "\"" + size + ">\n  <data encoding=\"csv\">\n" +
            tilesOf(map, layer) + "</data>\n </layer>\n";
  }
  return saveFile(paths.out / map.path, text + "</map>\n");
}

}  // namespace

bool makeMaps(const MakerPaths& paths) {
  std::vector<Map> maps;
  Reader reader(maps);
  if (!readTextFiles(paths.source / "maps", [&](const TextLine& line) { return reader.read(line); }))
    return false;
  return std::all_of(maps.begin(), maps.end(), [&](const Map& map) { return saveMap(paths, map); });
}
