// Isometric tile maps in the TMX form: layers as csv, base64 (plain or zlib-packed) or single tiles; tile
// sets of one image or one image a tile. The map counts in points; pictures may be denser.
//
// Tiles that lie together are painted into one picture when they are first seen, so that a ground of
// thousands is a handful of shapes a frame.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/scene/Node.h"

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
  struct Block {
    Rect box;              // points; empty without tiles
    Ptr<Texture> picture;  // null until it is seen
  };
  WeakPtr<TileMap> map_;
  int* findTile(int x, int y);  // null outside the map
  std::optional<Block>& blockOf(int x, int y);
  template <class Visitor>
  void visitTiles(int left, int top, Visitor visitor) const;  // of the block that begins there
  Rect measure(int left, int top) const;
  Texture* paint(int left, int top, const Rect& box) const;
  std::vector<int> tiles_;
  std::vector<std::optional<Block>> blocks_;  // nothing where a tile has changed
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
  struct Tile {
    Ptr<Image> image;
    int left = 0, top = 0, width = 0, height = 0;  // pixels of the image
    Point offset;                                  // points, to the right and down
    Rect boxAt(const Point& corner) const;         // points
  };
  const Tile* getTile(int number) const;  // null when no set has it
  void addTileSet(const pugi::xml_node& set, const std::string& directory);
  void addTile(int number, Tile tile);
  int width_ = 0, height_ = 0;
  Size tileSize_;
  int blockSide_ = 1;        // tiles
  std::vector<Tile> kinds_;  // by tile number - 1
};
