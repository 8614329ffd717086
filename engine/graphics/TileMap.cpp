#include "engine/graphics/TileMap.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <pugixml.hpp>

#include "engine/base/Log.h"
#include "engine/services/Files.h"

namespace {

constexpr int kMaxSide = 1024;            // tiles
constexpr int kMaxTiles = 65536;          // different ones
constexpr uint32_t kNumber = 0x1FFFFFFF;  // without the flags for mirrored tiles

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

// Missing numbers stay 0.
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

Texture* loadPicture(const pugi::xml_node& owner, const std::string& directory) {
  std::string name = owner.child("image").attribute("source").value();
  return staysInside(name) ? TextureCache::instance().add(directory + name) : nullptr;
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
  largestTile_ = tileSize_;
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

// A damaged file may cut a picture into millions: no more than kMaxTiles are kept.
void TileMap::addTileSet(const pugi::xml_node& set, const std::string& directory) {
  int first = set.attribute("firstgid").as_int(1);
  pugi::xml_node by = set.child("tileoffset");
  Point offset = {by.attribute("x").as_float(), by.attribute("y").as_float()};
  for (const auto& tile : set.children("tile")) {
    Texture* texture = loadPicture(tile, directory);
    if (texture) addFrame(first + tile.attribute("id").as_int(), SpriteFrame::create(texture), offset);
  }
  Texture* texture = loadPicture(set, directory);
  if (!texture) return;
  float scale = texture->getPixelsPerPoint();
  float width = set.attribute("tilewidth").as_float() * scale;
  float height = set.attribute("tileheight").as_float() * scale;
  float margin = set.attribute("margin").as_float() * scale;
  float step = set.attribute("spacing").as_float() * scale;
  if (first < 1 || width < 1 || height < 1 || margin < 0 || step < 0) return;
  for (float y = margin; y + height <= static_cast<float>(texture->getPixelHeight()); y += height + step) {
    for (float x = margin; x + width <= static_cast<float>(texture->getPixelWidth()); x += width + step) {
      if (first > kMaxTiles) return;
      addFrame(first++, SpriteFrame::create(texture, {x, y, width, height}), offset);
    }
  }
}

void TileMap::addFrame(int tile, SpriteFrame* frame, const Point& offset) {
  if (tile < 1 || tile > kMaxTiles || !frame) return;
  frame->offset = frame->offset + offset * frame->pixelsPerPoint;
  if (frames_.size() < static_cast<size_t>(tile)) frames_.resize(tile);
  frames_[tile - 1] = frame;
  Size size = frame->getSize();
  largestTile_ = {std::max(largestTile_.width, size.width + std::abs(offset.x)),
                  std::max(largestTile_.height, size.height + std::abs(offset.y))};
}

SpriteFrame* TileMap::getTileFrame(int tile) const {
  return tile > 0 && static_cast<size_t>(tile) <= frames_.size() ? frames_[tile - 1].get() : nullptr;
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
  if (int* tile = findTile(x, y)) *tile = 0;
}

int TileLayer::getTileAt(int x, int y) const {
  const int* tile = const_cast<TileLayer*>(this)->findTile(x, y);
  return tile ? *tile : 0;
}

// Only the tiles whose box can meet the clip are visited: the clip bounds x - y (across) and x + y (down).
void TileLayer::draw(Renderer& renderer, const Transform& world) {
  if (!map_ || getOpacity() == 0) return;
  const Size& tile = map_->getTileSize();
  int width = map_->getMapWidth(), height = map_->getMapHeight();
  Rect seen = world.inverse().apply(renderer.getClip());
  float halfWidth = tile.width / 2, halfHeight = tile.height / 2;
  auto bound = [&](float value) { return static_cast<int>(std::clamp(value, -1e6f, 1e6f)); };
  int leftmost = bound(std::floor((seen.minX() - map_->largestTile_.width) / halfWidth)) - width + 1;
  int rightmost =
      bound(std::ceil((seen.maxX() + map_->largestTile_.width - tile.width) / halfWidth)) - width + 1;
  int highest =
      2 * height - 2 - bound(std::ceil((seen.maxY() + map_->largestTile_.height - tile.height) / halfHeight));
  int lowest = 2 * height - 2 - bound(std::floor((seen.minY() - map_->largestTile_.height) / halfHeight));
  ColorA tint(getColor(), getOpacity());
  for (int y = 0; y < height; ++y) {
    int from = std::max({0, leftmost + y, highest - y});
    int to = std::min({width - 1, rightmost + y, lowest - y});
    for (int x = from; x <= to; ++x) {
      SpriteFrame* frame = map_->getTileFrame(tiles_[static_cast<size_t>(y) * width + x]);
      if (!frame) continue;
      Point corner = getPositionAt(x, y);
      Rect box = frame->getBox();
      box.origin = box.origin + corner;
      renderer.picture(frame->getTexture(), frame->rect, box, world, tint);
    }
  }
}
