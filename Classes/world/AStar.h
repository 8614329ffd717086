// Finds a way over an area's tiles, also diagonally. The way is not always the shortest.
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
  // Returns the tiles from the goal back to the start, both included. If the search does not reach the goal,
  // the way leads to some other tile. If all four tiles beside the start are blocked, the result is empty.
  std::vector<Tile> findPath(Tile start, Tile goal) { return search(start, goal, false); }
  // Like findPath, but mostly avoids chairs and other walkable objects.
  std::vector<Tile> findPathAround(Tile start, Tile goal);
  // Returns a grid in which only the tiles that can be reached from the start are free.
  PathGrid findRegion(Tile start) const;
  bool isMove(int x, int y) const;

 private:
  std::vector<Tile> search(Tile start, Tile goal, bool around) const;
  const PathGrid* grid_ = nullptr;
  int width_ = 0, height_ = 0;
};
