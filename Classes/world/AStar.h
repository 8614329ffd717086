// Finds a way over an area's tiles, in eight directions. Greedy far from the goal, and exact in its order:
// the same grid gives the same way.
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
  // From the start to the goal, both included; to the last tile looked at when the goal can't be reached;
  // empty when there is no step to take.
  std::vector<Tile> findPath(Tile start, Tile goal) { return search(start, goal, false); }
  // The same, but round what could be walked over, above all chairs, unless there is no other way.
  std::vector<Tile> findPathAround(Tile start, Tile goal);
  // Free are the tiles that can be reached from there at all.
  PathGrid findRegion(Tile start) const;
  bool isMove(int x, int y) const;

 private:
  std::vector<Tile> search(Tile start, Tile goal, bool around) const;
  const PathGrid* grid_ = nullptr;
  int width_ = 0, height_ = 0;
};
