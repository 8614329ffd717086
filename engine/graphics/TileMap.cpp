#include "engine/graphics/TileMap.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <pugixml.hpp>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/services/Files.h"

namespace {

constexpr int kMaxSide = 1024;            // tiles
constexpr int kMaxTiles = 65536;          // different ones
constexpr float kBlock = 1024;            // points that a picture of tiles is wide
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

Ptr<Image> loadPicture(const pugi::xml_node& owner, const std::string& directory) {
  std::string name = owner.child("image").attribute("source").value();
  return staysInside(name) ? Image::createFromFile(directory + name) : nullptr;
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
  blockSide_ = std::max(1, static_cast<int>(kBlock / tileSize_.width));
  std::string directory = directoryOf(path);
  for (const auto& set : map.children("tileset")) addTileSet(set, directory);
  for (const auto& data : map.children("layer")) {
    TileLayer* layer = make<TileLayer>();
    layer->map_ = this;
    layer->tiles_ = readTiles(data.child("data"), static_cast<size_t>(width_) * height_);
    layer->blocks_.resize(static_cast<size_t>((width_ + blockSide_ - 1) / blockSide_) *
                          ((height_ + blockSide_ - 1) / blockSide_));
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
    Ptr<Image> image = loadPicture(tile, directory);
    if (image)
      addTile(first + tile.attribute("id").as_int(), {image, 0, 0, image->width, image->height, offset});
  }
  Ptr<Image> image = loadPicture(set, directory);
  if (!image) return;
  auto pixels = [&](const char* name) {
    return static_cast<int>(std::clamp(set.attribute(name).as_float() * image->pixelsPerPoint, -1.f,
                                       static_cast<float>(Image::kMaxSide)));
  };
  int width = pixels("tilewidth"), height = pixels("tileheight");
  int margin = pixels("margin"), step = pixels("spacing");
  if (first < 1 || width < 1 || height < 1 || margin < 0 || step < 0) return;
  for (int y = margin; y + height <= image->height; y += height + step) {
    for (int x = margin; x + width <= image->width; x += width + step) {
      if (first > kMaxTiles) return;
      addTile(first++, {image, x, y, width, height, offset});
    }
  }
}

void TileMap::addTile(int number, Tile tile) {
  if (number < 1 || number > kMaxTiles) return;
  if (kinds_.size() < static_cast<size_t>(number)) kinds_.resize(number);
  kinds_[number - 1] = std::move(tile);
}

const TileMap::Tile* TileMap::getTile(int number) const {
  const bool known = number > 0 && static_cast<size_t>(number) <= kinds_.size() && kinds_[number - 1].image;
  return known ? &kinds_[number - 1] : nullptr;
}

Rect TileMap::Tile::boxAt(const Point& corner) const {
  const float points = 1 / image->pixelsPerPoint;
  return {corner.x + offset.x, corner.y - offset.y, static_cast<float>(width) * points,
          static_cast<float>(height) * points};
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

std::optional<TileLayer::Block>& TileLayer::blockOf(int x, int y) {
  const int side = map_->blockSide_, across = (map_->getMapWidth() + side - 1) / side;
  return blocks_[static_cast<size_t>(y / side) * across + x / side];
}

void TileLayer::removeTileAt(int x, int y) {
  int* tile = findTile(x, y);
  if (!tile || *tile == 0) return;
  *tile = 0;
  blockOf(x, y).reset();
}

int TileLayer::getTileAt(int x, int y) const {
  const int* tile = const_cast<TileLayer*>(this)->findTile(x, y);
  return tile ? *tile : 0;
}

template <class Visitor>
void TileLayer::visitTiles(int left, int top, Visitor visitor) const {
  const int width = map_->getMapWidth(), height = map_->getMapHeight(), side = map_->blockSide_;
  for (int y = top; y < std::min(top + side, height); ++y) {
    for (int x = left; x < std::min(left + side, width); ++x) {
      const TileMap::Tile* tile = map_->getTile(tiles_[static_cast<size_t>(y) * width + x]);
      if (tile) visitor(*tile, tile->boxAt(getPositionAt(x, y)));
    }
  }
}

Rect TileLayer::measure(int left, int top) const {
  Rect box;
  visitTiles(left, top, [&](const TileMap::Tile&, const Rect& tile) {
    if (box.size.width <= 0) box = tile;
    const Point low{std::min(box.minX(), tile.minX()), std::min(box.minY(), tile.minY())};
    box = {low.x, low.y, std::max(box.maxX(), tile.maxX()) - low.x,
           std::max(box.maxY(), tile.maxY()) - low.y};
  });
  return box;
}

Texture* TileLayer::paint(int left, int top, const Rect& box) const {
  float density = 0;
  visitTiles(left, top, [&](const TileMap::Tile& tile, const Rect&) {
    density = std::max(density, tile.image->pixelsPerPoint);
  });
  auto pixels = [&](float points) { return static_cast<int>(std::lround(points * density)); };
  const int width = pixels(box.size.width), height = pixels(box.size.height);
  if (width < 1 || height < 1 || width > Image::kMaxSide || height > Image::kMaxSide) return nullptr;
  std::vector<uint8_t> ground(static_cast<size_t>(width) * height * 4);
  visitTiles(left, top, [&](const TileMap::Tile& tile, const Rect& place) {
    const Image& image = *tile.image;
    const float step = image.pixelsPerPoint / density;
    const int x = pixels(place.minX() - box.minX()), y = pixels(box.maxY() - place.maxY());
    const int right = std::min(width - x, pixels(place.size.width));
    const int bottom = std::min(height - y, pixels(place.size.height));
    for (int row = 0; row < bottom; ++row) {
      const size_t line = static_cast<size_t>(tile.top + static_cast<int>(static_cast<float>(row) * step));
      uint8_t* to = &ground[(static_cast<size_t>(y + row) * width + x) * 4];
      for (int column = 0; column < right; ++column, to += 4) {
        const int place = tile.left + static_cast<int>(static_cast<float>(column) * step);
        const uint8_t* from = &image.pixels[(line * image.width + place) * 4];
        const int behind = 255 - from[3];
        for (int i = 0; i < 4; ++i) to[i] = static_cast<uint8_t>(from[i] + (to[i] * behind + 127) / 255);
      }
    }
  });
  Ptr<Image> image = Image::createFromPixels(width, height, std::move(ground));
  if (!image) return nullptr;
  image->pixelsPerPoint = density;
  return Texture::create(*image);
}

void TileLayer::draw(Renderer& renderer, const Transform& world) {
  if (!map_ || getOpacity() == 0) return;
  const ColorA tint(getColor(), getOpacity());
  const int side = map_->blockSide_;
  for (int top = 0; top < map_->getMapHeight(); top += side) {
    for (int left = 0; left < map_->getMapWidth(); left += side) {
      std::optional<Block>& block = blockOf(left, top);
      if (!block) block = Block{measure(left, top), nullptr};
      if (!renderer.isSeen(block->box, world)) continue;
      if (!block->picture) block->picture = paint(left, top, block->box);
      if (!block->picture) continue;
      const Rect whole{0, 0, static_cast<float>(block->picture->getPixelWidth()),
                       static_cast<float>(block->picture->getPixelHeight())};
      renderer.picture(block->picture, whole, block->box, world, tint);
    }
  }
}
