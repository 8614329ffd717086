// Isometric tile maps in the TMX form: layers as csv, base64 (plain or zlib-packed) or single tiles; tile
// sets of one image or one image a tile. The map's sizes are points; a picture may have several pixels a
// point.
//
// Tiles are painted together in blocks before they are shown, and blocks that look alike share their picture.
// So a ground of thousands of tiles is drawn as about a hundred shapes with one small texture.
#pragma once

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
  // Lower left corner of a tile's box; also for places outside the map. Tile (0, 0) is the top corner.
  Point getPositionAt(int x, int y) const;
  void removeTileAt(int x, int y);    // does nothing at an empty place
  int getTileAt(int x, int y) const;  // 0: none
  void draw(Renderer& renderer, const Transform& world) override;

 private:
  friend class TileMap;
  WeakPtr<TileMap> map_;
  int* findTile(int x, int y);  // null outside the map
  std::vector<int> tilesOfBlock(int column, int row) const;
  void paint();
  std::vector<int> tiles_;
  bool changed_ = true;     // whether the tiles have changed since the last painting
  std::vector<int> looks_;  // for each block, row by row: its picture's place on the sheet, or -1
  Ptr<Texture> sheet_;      // null without tiles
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
    int left = 0, top = 0;  // pixels of the image
    Rect reach;             // points, counted from the tile's corner
  };
  bool hasTile(int number) const;
  // Size of a block's picture in whole pixels, with a gap of one pixel to its neighbours on the sheet.
  Size getBlockPixels() const;
  void addTileSet(const pugi::xml_node& set, const std::string& directory);
  void addTile(int number, Image* image, const Rect& pixels, const Point& offset);
  void paintTile(int number, const Point& corner, Image& sheet) const;
  int width_ = 0, height_ = 0;
  Size tileSize_;
  float density_ = 0;        // pixels a point, of the densest picture
  Rect reach_;               // points that tiles cover, counted from their corner
  std::vector<Tile> kinds_;  // by tile number - 1
};
