#include "engine/graphics/TileMap.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <map>
#include <pugixml.hpp>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/services/Files.h"

namespace {

constexpr int kMaxSide = 1024;            // longest side of a map in tiles, and of a tile in points
constexpr int kMaxTiles = 65536;          // highest tile number
constexpr int kBlock = 4;                 // tiles along each side of a block, which is drawn as one picture
constexpr int kColumns = 8;               // pictures of blocks side by side on a layer's sheet
constexpr uint32_t kNumber = 0x1FFFFFFF;  // bits of a tile's number; the others are flags for mirrored tiles

std::string decodeBase64(const char* text) {
  std::string bytes;
  uint32_t bits = 0;
  int count = 0;
  for (; *text && *text != '='; ++text) {
    char c = *text;
    int digit = c >= 'A' && c <= 'Z'   ? c - 'A'
                : c >= 'a' && c <= 'z' ? c - 'a' + 26
                : c >= '0' && c <= '9' ? c - '0' + 52
                : c == '+'             ? 62
                : c == '/'             ? 63
                                       : -1;
    if (digit < 0) continue;
    bits = bits << 6 | static_cast<uint32_t>(digit);
    count += 6;
    if (count < 8) continue;
    count -= 8;
    bytes += static_cast<char>(bits >> count & 255);
  }
  return bytes;
}

std::vector<int> readTiles(const pugi::xml_node& data, size_t count) {
  std::vector<int> tiles(count, 0);
  std::string encoding = data.attribute("encoding").value();
  std::string packing = data.attribute("compression").value();
  if (encoding == "csv") {
    const char* at = data.text().get();
    for (size_t i = 0; i < count && *at; ++i) {
      char* end = nullptr;
      tiles[i] = static_cast<int>(std::strtoul(at, &end, 10) & kNumber);
      at = *end ? end + 1 : end;
    }
  } else if (encoding == "base64") {
    std::string bytes = decodeBase64(data.text().get());
    if (packing == "zlib") {
      std::string packed = std::move(bytes);
      bytes.assign(count * 4, '\0');
      uLongf length = bytes.size();
      if (uncompress(reinterpret_cast<Bytef*>(bytes.data()), &length,
                     reinterpret_cast<const Bytef*>(packed.data()), packed.size()) != Z_OK) {
        length = 0;
      }
      bytes.resize(length);
    }
    for (size_t i = 0; i < count && i * 4 + 3 < bytes.size(); ++i) {
      uint32_t tile = 0;
      for (int part = 3; part >= 0; --part) tile = tile << 8 | static_cast<uint8_t>(bytes[i * 4 + part]);
      tiles[i] = static_cast<int>(tile & kNumber);
    }
  } else {
    size_t i = 0;
    for (const auto& tile : data.children("tile")) {
      if (i < count) tiles[i++] = static_cast<int>(tile.attribute("gid").as_uint() & kNumber);
    }
  }
  return tiles;
}

Image* loadPicture(const pugi::xml_node& owner, const std::string& directory) {
  std::string name = owner.child("image").attribute("source").value();
  return staysInside(name) ? Image::createFromFile(directory + name) : nullptr;
}

Point cornerOnSheet(int place, const Size& block) {
  return {static_cast<float>(place % kColumns) * block.width,
          static_cast<float>(place / kColumns) * block.height};
}

}  // namespace

TileMap* TileMap::create(const std::string& path) { return make<TileMap>(path); }

bool TileMap::init(const std::string& path) {
  if (!Node::init()) return false;
  std::string text;
  pugi::xml_document file;
  if (!Files::instance().read(path, text) || !file.load_buffer(text.data(), text.size())) {
    logLine("TILEMAP - cannot read %s", path.c_str());
    return false;
  }
  pugi::xml_node map = file.child("map");
  width_ = map.attribute("width").as_int();
  height_ = map.attribute("height").as_int();
  tileSize_ = {map.attribute("tilewidth").as_float(), map.attribute("tileheight").as_float()};
  bool sound = width_ > 0 && height_ > 0 && width_ <= kMaxSide && height_ <= kMaxSide &&
               tileSize_.width >= 2 && tileSize_.height >= 2 && tileSize_.width <= kMaxSide &&
               tileSize_.height <= kMaxSide;
  if (!sound || std::string(map.attribute("orientation").value()) != "isometric") {
    logLine("TILEMAP - no isometric map in %s", path.c_str());
    return false;
  }
  setContentSize(
      {static_cast<float>(width_) * tileSize_.width, static_cast<float>(height_) * tileSize_.height});
  reach_ = Rect(Point(), tileSize_);
  std::string directory = directoryOf(path);
  for (const auto& set : map.children("tileset")) addTileSet(set, directory);
  for (const auto& data : map.children("layer")) {
    TileLayer* layer = make<TileLayer>();
    layer->map_ = this;
    layer->tiles_ = readTiles(data.child("data"), static_cast<size_t>(width_) * height_);
    layer->setName(data.attribute("name").value());
    layer->setContentSize(getContentSize());
    layer->setVisible(data.attribute("visible").as_bool(true));
    layer->setOpacity(
        static_cast<uint8_t>(std::clamp(data.attribute("opacity").as_float(1), 0.f, 1.f) * 255));
    addChild(layer);
  }
  return true;
}

void TileMap::addTileSet(const pugi::xml_node& set, const std::string& directory) {
  int first = set.attribute("firstgid").as_int(1);
  pugi::xml_node by = set.child("tileoffset");
  auto offsetBy = [&](const char* axis) {
    const float points = by.attribute(axis).as_float();
    return std::abs(points) <= kMaxSide ? points : 0;
  };
  const Point offset{offsetBy("x"), offsetBy("y")};
  auto wholeOf = [](const Image& image) {
    return Rect(0, 0, static_cast<float>(image.width), static_cast<float>(image.height));
  };
  for (const auto& tile : set.children("tile")) {
    Image* image = loadPicture(tile, directory);
    if (image) addTile(first + tile.attribute("id").as_int(), image, wholeOf(*image), offset);
  }
  Image* image = loadPicture(set, directory);
  if (!image) return;
  float scale = image->pixelsPerPoint;
  float width = set.attribute("tilewidth").as_float() * scale;
  float height = set.attribute("tileheight").as_float() * scale;
  float margin = set.attribute("margin").as_float() * scale;
  float step = set.attribute("spacing").as_float() * scale;
  if (first < 1 || width < 1 || height < 1 || margin < 0 || step < 0) return;
  const Rect whole = wholeOf(*image);
  for (float y = margin; y + height <= whole.maxY(); y += height + step) {
    for (float x = margin; x + width <= whole.maxX(); x += width + step) {
      if (first > kMaxTiles) return;
      addTile(first++, image, {x, y, width, height}, offset);
    }
  }
}

void TileMap::addTile(int number, Image* image, const Rect& pixels, const Point& offset) {
  if (number < 1 || number > kMaxTiles) return;
  if (kinds_.size() < static_cast<size_t>(number)) kinds_.resize(number);
  const float points = 1 / image->pixelsPerPoint;
  const Rect reach{offset.x, -offset.y, pixels.size.width * points, pixels.size.height * points};
  kinds_[number - 1] = {image, static_cast<int>(pixels.minX()), static_cast<int>(pixels.minY()), reach};
  const Point low{std::min(reach_.minX(), reach.minX()), std::min(reach_.minY(), reach.minY())};
  reach_ = {low.x, low.y, std::max(reach_.maxX(), reach.maxX()) - low.x,
            std::max(reach_.maxY(), reach.maxY()) - low.y};
  density_ = std::max(density_, image->pixelsPerPoint);
}

bool TileMap::hasTile(int number) const {
  return number > 0 && static_cast<size_t>(number) <= kinds_.size() && kinds_[number - 1].image;
}

Size TileMap::getBlockPixels() const {
  auto pixels = [&](float tile, float reach) {
    return std::ceil((tile * (kBlock - 1) + reach) * density_) + 1;
  };
  return {pixels(tileSize_.width, reach_.size.width), pixels(tileSize_.height, reach_.size.height)};
}

void TileMap::paintTile(int number, const Point& corner, Image& sheet) const {
  const Tile& tile = kinds_[number - 1];
  const Image& image = *tile.image;
  const float step = image.pixelsPerPoint / density_;
  auto pixels = [&](float points) { return static_cast<int>(std::lround(points * density_)); };
  const int left = static_cast<int>(corner.x) + pixels(tile.reach.minX() - reach_.minX());
  const int top = static_cast<int>(corner.y) + pixels(reach_.maxY() - tile.reach.maxY());
  const int width = pixels(tile.reach.size.width), height = pixels(tile.reach.size.height);
  for (int y = 0; y < height; ++y) {
    const int line = tile.top + static_cast<int>(static_cast<float>(y) * step);
    uint8_t* to = &sheet.pixels[(static_cast<size_t>(top + y) * sheet.width + left) * 4];
    for (int x = 0; x < width; ++x, to += 4) {
      const int column = tile.left + static_cast<int>(static_cast<float>(x) * step);
      const uint8_t* from = &image.pixels[(static_cast<size_t>(line) * image.width + column) * 4];
      const int behind = 255 - from[3];
      for (int i = 0; i < 4; ++i) to[i] = static_cast<uint8_t>(from[i] + (to[i] * behind + 127) / 255);
    }
  }
}

TileLayer* TileMap::getLayer(const std::string& name) const {
  for (const auto& child : getChildren()) {
    auto* layer = dynamic_cast<TileLayer*>(child.get());
    if (layer && layer->getName() == name) return layer;
  }
  return nullptr;
}

Point TileLayer::getPositionAt(int x, int y) const {
  if (!map_) return {};
  const Size& tile = map_->getTileSize();
  return {tile.width / 2 * static_cast<float>(map_->getMapWidth() + x - y - 1),
          tile.height / 2 * static_cast<float>(2 * map_->getMapHeight() - x - y - 2)};
}

int* TileLayer::findTile(int x, int y) {
  if (!map_ || x < 0 || y < 0 || x >= map_->getMapWidth() || y >= map_->getMapHeight()) return nullptr;
  return &tiles_[static_cast<size_t>(y) * map_->getMapWidth() + x];
}

void TileLayer::removeTileAt(int x, int y) {
  int* tile = findTile(x, y);
  if (!tile || *tile == 0) return;
  *tile = 0;
  changed_ = true;
}

int TileLayer::getTileAt(int x, int y) const {
  const int* tile = const_cast<TileLayer*>(this)->findTile(x, y);
  return tile ? *tile : 0;
}

std::vector<int> TileLayer::tilesOfBlock(int column, int row) const {
  std::vector<int> tiles;
  for (int y = row * kBlock; y < (row + 1) * kBlock; ++y) {
    for (int x = column * kBlock; x < (column + 1) * kBlock; ++x) {
      const int tile = getTileAt(x, y);
      tiles.push_back(map_->hasTile(tile) ? tile : 0);
    }
  }
  return tiles;
}

// Blocks with the same tiles share one picture on the sheet. So a ground of 44 x 44 tiles is drawn as
// 121 shapes with one small texture.
void TileLayer::paint() {
  changed_ = false;
  sheet_ = nullptr;
  looks_.clear();
  std::map<std::vector<int>, int> blocks;
  const std::vector<int> empty(kBlock * kBlock, 0);
  for (int row = 0; row * kBlock < map_->getMapHeight(); ++row) {
    for (int column = 0; column * kBlock < map_->getMapWidth(); ++column) {
      std::vector<int> tiles = tilesOfBlock(column, row);
      const int next = static_cast<int>(blocks.size());
      looks_.push_back(tiles == empty ? -1 : blocks.try_emplace(std::move(tiles), next).first->second);
    }
  }
  if (blocks.empty()) return;

  const Size block = map_->getBlockPixels();
  const int count = static_cast<int>(blocks.size());
  const int width = static_cast<int>(block.width) * std::min(count, kColumns);
  const int height = static_cast<int>(block.height) * ((count + kColumns - 1) / kColumns);
  if (width > Image::kMaxSide || height > Image::kMaxSide) {
    logLine("TILEMAP - %d different blocks are too many", count);
    return;
  }
  Ptr<Image> sheet = Image::createFromPixels(
      width, height, std::vector<uint8_t>(static_cast<size_t>(width) * static_cast<size_t>(height) * 4));
  sheet->pixelsPerPoint = map_->density_;
  const Size& tile = map_->getTileSize();
  const Point half = Point{tile.width, tile.height} * (map_->density_ / 2);
  for (const auto& [tiles, place] : blocks) {
    const Point corner = cornerOnSheet(place, block);
    for (int i = 0; i < kBlock * kBlock; ++i) {
      const int x = i % kBlock, y = i / kBlock;
      const Point step{static_cast<float>(x - y + kBlock - 1) * half.x, static_cast<float>(x + y) * half.y};
      if (tiles[i]) map_->paintTile(tiles[i], corner + step, *sheet);
    }
  }
  sheet_ = Texture::create(*sheet);
}

void TileLayer::draw(Renderer& renderer, const Transform& world) {
  if (!map_ || getOpacity() == 0) return;
  if (changed_) paint();
  if (!sheet_) return;
  const ColorA tint(getColor(), getOpacity());
  const Size pixels = map_->getBlockPixels();
  const Size points{pixels.width / map_->density_, pixels.height / map_->density_};
  const int columns = (map_->getMapWidth() + kBlock - 1) / kBlock;
  for (size_t i = 0; i < looks_.size(); ++i) {
    if (looks_[i] < 0) continue;
    const int x = static_cast<int>(i) % columns * kBlock, y = static_cast<int>(i) / columns * kBlock;
    const Point place{getPositionAt(x, y + kBlock - 1).x + map_->reach_.minX(),
                      getPositionAt(x, y).y + map_->reach_.maxY() - points.height};
    renderer.picture(sheet_, {cornerOnSheet(looks_[i], pixels), pixels}, {place, points}, world, tint);
  }
}
