// Tells which tiles of an area are free.
#pragma once

#include <array>

class PathGrid {
 public:
  enum Cell : signed char { kOutside = -1, kFree, kWalkable, kBlocked };
  static constexpr int kSide = 64;

  PathGrid() { cells_.fill(kOutside); }
  Cell get(int x, int y) const { return inside(x, y) ? cells_[x * kSide + y] : kOutside; }
  void set(int x, int y, Cell cell) {
    if (inside(x, y)) cells_[x * kSide + y] = cell;
  }
  void clear(int width, int height) {  // marks `width` x `height` tiles as free
    for (int x = 0; x < width; ++x) {
      for (int y = 0; y < height; ++y) set(x, y, kFree);
    }
  }

 private:
  static bool inside(int x, int y) { return x >= 0 && x < kSide && y >= 0 && y < kSide; }
  std::array<Cell, kSide * kSide> cells_;
};
