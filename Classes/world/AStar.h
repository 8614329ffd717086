// Finds a way over an area's tiles, in eight directions: quickly, and not always the shortest one. The same
// grid gives the same way.
#pragma once

#include <vector>

#include "world/PathGrid.h"

class AStar {
 public:
  struct Tile {
    int x = 0, y = 0;
    bool operator==(const Tile& other) const { return x == other.x && y == other.y; }
  };

  // The grid is read, not copied.
  void setMap(const PathGrid& grid, int width, int height);
  // The tiles from the goal back to the start, both included. When the goal can't be reached, the way to
  // some other tile; empty when there is no free tile beside the start.
  std::vector<Tile> findPath(Tile start, Tile goal) { return search(start, goal, false); }
  // The same, but avoids chairs and other walkable objects unless there is no other way.
  std::vector<Tile> findPathAround(Tile start, Tile goal);
  // A grid in which the tiles that can be reached from the start are free.
  PathGrid findRegion(Tile start) const;
  bool isMove(int x, int y) const;

 private:
  std::vector<Tile> search(Tile start, Tile goal, bool around) const;
  const PathGrid* grid_ = nullptr;
  int width_ = 0, height_ = 0;
};
