// Isometric tile maps in the TMX format. The tiles of a layer may be written as csv, as base64 (plain or
// zlib-packed) or as XML elements. A tile set has one image for all its tiles, or one for each.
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
  // Lower left corner of a tile's box. Tile (0, 0) is the top corner of the map.
  Point getPositionAt(int x, int y) const;
  void removeTileAt(int x, int y);
  int getTileAt(int x, int y) const;  // the tile's number; 0: no tile
  void draw(Renderer& renderer, const Transform& world) override;

 private:
  friend class TileMap;
  WeakPtr<TileMap> map_;
  int* findTile(int x, int y);
  std::vector<int> tilesOfBlock(int column, int row) const;
  void paint();
  std::vector<int> tiles_;
  bool changed_ = true;
  std::vector<int> looks_;  // for each block of tiles, the number of its picture on `sheet_`; -1: no tiles
  Ptr<Texture> sheet_;
};

class TileMap : public Node {
 public:
  static TileMap* create(const std::string& path);  // null when the file cannot be read
  bool init(const std::string& path);
  int getMapWidth() const { return width_; }  // tiles
  int getMapHeight() const { return height_; }
  const Size& getTileSize() const { return tileSize_; }  // points
  TileLayer* getLayer(const std::string& name) const;    // null when no layer has this name

 private:
  friend class TileLayer;
  struct Tile {
    Ptr<Image> image;
    int left = 0, top = 0;  // where the tile's picture begins in the image, in pixels
    Rect reach;             // what this picture covers, in points from the lower left corner of the tile
  };
  bool hasTile(int number) const;
  Size getBlockPixels() const;  // with a gap of one pixel to the next block on the sheet
  void addTileSet(const pugi::xml_node& set, const std::string& directory);
  void addTile(int number, Image* image, const Rect& pixels, const Point& offset);
  void paintTile(int number, const Point& corner, Image& sheet) const;
  int width_ = 0, height_ = 0;
  Size tileSize_;
  float density_ = 0;        // largest pixelsPerPoint of any image
  Rect reach_;               // one box around the `reach` of all tiles
  std::vector<Tile> kinds_;  // by tile number - 1
};
