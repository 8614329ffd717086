// Isometric tile maps in the TMX form: layers as csv, base64 (plain or zlib-packed) or single tiles; tile
// sets of one image or one image a tile. The map counts in points; pictures may be denser.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"

class TileMap;
namespace pugi {
class xml_node;
}

class TileLayer : public Node {
 public:
  // Lower left corner of a tile's box; the same rule holds for tiles outside the map. Tile (0, 0) is the top
  // corner.
  Point getPositionAt(int x, int y) const;
  void removeTileAt(int x, int y);    // an empty place is fine
  int getTileAt(int x, int y) const;  // 0: none
  void draw(Renderer& renderer, const Transform& world) override;

 private:
  friend class TileMap;
  WeakPtr<TileMap> map_;
  int* findTile(int x, int y);  // null outside the map
  std::vector<int> tiles_;
};

class TileMap : public Node {
 public:
  static TileMap* create(const std::string& path);  // null when it cannot be read
  bool init(const std::string& path);
  int getMapWidth() const { return width_; }  // tiles
  int getMapHeight() const { return height_; }
  const Size& getTileSize() const { return tileSize_; }  // points
  TileLayer* getLayer(const std::string& name) const;    // null when the map has none

 private:
  friend class TileLayer;
  SpriteFrame* getTileFrame(int tile) const;
  void addTileSet(const pugi::xml_node& set, const std::string& directory);
  void addFrame(int tile, SpriteFrame* frame, const Point& offset);
  int width_ = 0, height_ = 0;
  Size tileSize_;
  Size largestTile_;
  std::vector<Ptr<SpriteFrame>> frames_;  // by tile number - 1
};
