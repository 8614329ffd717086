// Finds a way over an area's tiles, also diagonally. The way is not always the shortest, but always the same
// for the same grid.
#pragma once

#include <vector>

#include "world/PathGrid.h"

class AStar {
 public:
  struct Tile {
    int x = 0, y = 0;
    bool operator==(const Tile& other) const { return x == other.x && y == other.y; }
  };

  // Keeps a pointer to the grid, not a copy.
  void setMap(const PathGrid& grid, int width, int height);
  // Returns the tiles from the goal back to the start, both included. If the goal can't be reached, the way
  // leads to some other tile. Without a free tile beside the start, the result is empty.
  std::vector<Tile> findPath(Tile start, Tile goal) { return search(start, goal, false); }
  // Like findPath, but avoids chairs and other walkable objects unless there is no other way.
  std::vector<Tile> findPathAround(Tile start, Tile goal);
  // Returns a grid in which only the tiles that can be reached from the start are free.
  PathGrid findRegion(Tile start) const;
  bool isMove(int x, int y) const;

 private:
  std::vector<Tile> search(Tile start, Tile goal, bool around) const;
  const PathGrid* grid_ = nullptr;
  int width_ = 0, height_ = 0;
};
