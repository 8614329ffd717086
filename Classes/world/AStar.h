// Finds a path over an area's tiles. Its steps can be diagonal.
#pragma once

#include <vector>

#include "world/PathGrid.h"

class AStar {
 public:
  struct Tile {
    int x = 0, y = 0;
    bool operator==(const Tile& other) const { return x == other.x && y == other.y; }
  };

  void setMap(const PathGrid& grid, int width, int height);  // the grid must outlive this object
  // Returns the tiles from the goal back to the start, both included. If the search does not find the
  // goal, returns a path to another tile or an empty one.
  std::vector<Tile> findPath(Tile start, Tile goal) { return search(start, goal, false); }
  // Like findPath, but prefers a way round chairs and other walkable objects.
  std::vector<Tile> findPathAround(Tile start, Tile goal);
  // Returns a grid in which only the tiles that can be reached from the start are free.
  PathGrid findRegion(Tile start) const;
  bool isMove(int x, int y) const;

 private:
  std::vector<Tile> search(Tile start, Tile goal, bool around) const;
  const PathGrid* grid_ = nullptr;
  int width_ = 0, height_ = 0;
};
