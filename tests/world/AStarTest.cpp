#include <gtest/gtest.h>

#include <string>

#include "world/AStar.h"

namespace {

using Tile = AStar::Tile;
using Path = std::vector<Tile>;

// A map as rows of signs: '.' is free, '-' has a chair that people can walk through, '#' is blocked.
struct Plan {
  explicit Plan(const std::vector<std::string>& rows)
      : width(static_cast<int>(rows[0].size())), height(static_cast<int>(rows.size())) {
    grid.clear(width, height);
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) {
        if (rows[y][x] == '-') grid.set(x, y, PathGrid::kWalkable);
        if (rows[y][x] == '#') grid.set(x, y, PathGrid::kBlocked);
      }
    }
  }
  std::vector<Tile> find(Tile start, Tile goal) const {
    AStar finder;
    finder.setMap(grid, width, height);
    return finder.findPath(start, goal);
  }
  PathGrid grid;
  int width, height;
};

}  // namespace

TEST(AStar, WalksRoundThingsAndThroughPassableOnes) {
  const Plan wall({".....", "####.", "....."});
  const Path way = wall.find({0, 0}, {0, 2});
  EXPECT_EQ(way.front(), (Tile{0, 2}));
  EXPECT_EQ(way.back(), (Tile{0, 0}));
  for (Tile tile : way) EXPECT_NE(wall.grid.get(tile.x, tile.y), PathGrid::kBlocked);
  EXPECT_EQ(Plan({".....", "####-", "....."}).find({0, 0}, {0, 2}).front(), (Tile{0, 2}));
  EXPECT_EQ(wall.find({2, 2}, {2, 2}), (Path{{2, 2}}));
}

TEST(AStar, LeavesChairsAloneUnlessTheyAreInTheWay) {
  const Plan room({".....", ".---.", ".---.", ".---.", "....."}), corridor({"..-.."});
  auto around = [](const Plan& plan, Tile start, Tile goal) {
    AStar finder;
    finder.setMap(plan.grid, plan.width, plan.height);
    return finder.findPathAround(start, goal);
  };
  for (Tile tile : around(room, {2, 4}, {2, 0})) EXPECT_FALSE(tile.y == 2 && tile.x > 0 && tile.x < 4);
  EXPECT_EQ(around(room, {0, 1}, {2, 2}).front(), (Tile{2, 2}));
  EXPECT_EQ(around(corridor, {0, 0}, {4, 0}).size(), 5u);
}

TEST(AStar, CutsCornersOnlyPastAFreeSide) {
  EXPECT_EQ(Plan({"..", "#."}).find({0, 0}, {1, 1}), (Path{{1, 1}, {0, 0}}));
  EXPECT_EQ(Plan({".#", "#."}).find({0, 0}, {1, 1}), Path{});
}

TEST(AStar, GoesPartOfTheWayToWhatCannotBeReached) {
  const Plan plan({"...#.", "...#.", "...#."});
  const Path way = plan.find({0, 0}, {4, 2});
  EXPECT_GT(way.size(), 0u);
  for (Tile tile : way) EXPECT_LT(tile.x, 3);
  EXPECT_EQ(way.back(), (Tile{0, 0}));
}

TEST(AStar, StartsOnBlockedTilesAndAtTheDoorstepOutside) {
  EXPECT_EQ(Plan({"#.."}).find({0, 0}, {2, 0}).size(), 3u);
  const Plan plan({"...", "..."});
  EXPECT_EQ(plan.find({1, 2}, {1, 0}), (Path{{1, 0}, {1, 1}, {1, 2}}));
  EXPECT_EQ(plan.find({1, 4}, {1, 0}), Path{});
}

// A PathGrid has room for 64 x 64 tiles. Setting a tile outside them does nothing.
TEST(AStar, KeepsToItsCells) {
  PathGrid grid;
  grid.clear(1000, 1000);
  for (Tile tile : Path{{64, 0}, {0, 64}, {-1, 5}, {5, 1'000'000}}) {
    grid.set(tile.x, tile.y, PathGrid::kFree);
    EXPECT_EQ(grid.get(tile.x, tile.y), PathGrid::kOutside);
  }
}
