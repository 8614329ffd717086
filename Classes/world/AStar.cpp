#include "world/AStar.h"

#include <cstdlib>

namespace {

constexpr int kMostSteps = 1000;
constexpr int kNone = -1;
constexpr int kRim = 1;  // the start may lie one tile outside the grid
using Tile = AStar::Tile;
constexpr int kBoard = PathGrid::kSide + 2 * kRim;

// Prefers tiles with a low sum of steps and squared distance to the goal. Because of the square, the search
// runs straight towards the goal.
class Search {
 public:
  // Unless `freeOnly` is null, the search avoids walkable objects, such as chairs.
  Search(const AStar& finder, Tile start, Tile goal, const PathGrid* freeOnly)
      : finder_(finder), start_(start), goal_(goal), freeOnly_(freeOnly) {
    places_.fill(kNone);
    nodes_.clear();
  }

  std::vector<Tile> run() {
    reach(start_, kNone, 0);
    int current = kNone;
    for (int step = 0; step < kMostSteps && open_ != kNone; ++step) {
      current = open_;
      open_ = nodes_[current].next;
      if (nodes_[current].tile == goal_) break;
      if (!expand(current) && step == 0) return {};
    }
    std::vector<Tile> path;
    for (; current != kNone; current = nodes_[current].parent) path.push_back(nodes_[current].tile);
    return path;
  }

 private:
  struct Node {
    Tile tile;
    int steps, distance, parent;
    int next;  // the next node in the list that begins at `open_`
    int cost() const { return steps + distance; }
  };

  bool expand(int from) {
    const Tile t = nodes_[from].tile;
    const int steps = nodes_[from].steps + 1;
    auto tryTile = [&](int x, int y) {
      if (!finder_.isMove(x, y) || !isWelcome({x, y})) return false;
      reach({x, y}, from, steps);
      return true;
    };
    const bool left = tryTile(t.x - 1, t.y), right = tryTile(t.x + 1, t.y);
    const bool up = tryTile(t.x, t.y - 1), down = tryTile(t.x, t.y + 1);
    if (down || right) tryTile(t.x + 1, t.y + 1);
    if (left || up) tryTile(t.x - 1, t.y - 1);
    if (right || up) tryTile(t.x + 1, t.y - 1);
    if (down || left) tryTile(t.x - 1, t.y + 1);
    return left || right || up || down;
  }

  // With `freeOnly`, a tile with a walkable object is allowed only if the start or the goal is at most one
  // tile away: a guest may get up from a chair, or go to one.
  bool isWelcome(Tile tile) const {
    auto isBeside = [tile](Tile other) {
      return std::abs(tile.x - other.x) <= 1 && std::abs(tile.y - other.y) <= 1;
    };
    return !freeOnly_ || freeOnly_->get(tile.x, tile.y) == PathGrid::kFree || isBeside(start_) ||
           isBeside(goal_);
  }

  void reach(Tile tile, int from, int steps) {
    int* place = placeOf(tile);
    if (place && *place != kNone) {
      Node& known = nodes_[*place];
      if (steps >= known.steps) return;
      known.steps = steps;
      known.parent = from;
      return;
    }
    const int dx = tile.x - goal_.x, dy = tile.y - goal_.y;
    const int added = static_cast<int>(nodes_.size());
    nodes_.push_back({tile, steps, dx * dx + dy * dy, from, kNone});
    if (place) *place = added;
    int* link = &open_;
    while (*link != kNone && nodes_[*link].cost() < nodes_[added].cost()) link = &nodes_[*link].next;
    nodes_[added].next = *link;
    *link = added;
  }

  int* placeOf(Tile tile) {
    const int x = tile.x + kRim, y = tile.y + kRim;
    return x >= 0 && y >= 0 && x < kBoard && y < kBoard ? &places_[y * kBoard + x] : nullptr;
  }

  const AStar& finder_;
  const Tile start_, goal_;
  const PathGrid* freeOnly_;
  int open_ = kNone;
  // All searches use the same memory, because a restaurant makes thousands of searches.
  static inline std::vector<Node> nodes_;
  static inline std::array<int, kBoard * kBoard> places_;
};

}  // namespace

void AStar::setMap(const PathGrid& grid, int width, int height) {
  grid_ = &grid;
  width_ = width;
  height_ = height;
}

bool AStar::isMove(int x, int y) const {
  if (!grid_ || x >= width_ || y >= height_) return false;
  const PathGrid::Cell cell = grid_->get(x, y);
  return cell != PathGrid::kOutside && cell != PathGrid::kBlocked;
}

std::vector<Tile> AStar::search(Tile start, Tile goal, bool around) const {
  return Search(*this, start, goal, around ? grid_ : nullptr).run();
}

std::vector<Tile> AStar::findPathAround(Tile start, Tile goal) {
  std::vector<Tile> path = search(start, goal, true);
  return !path.empty() && path.front() == goal ? path : search(start, goal, false);
}

// Tries no diagonal steps: where one is allowed, two straight steps lead to the same tile.
PathGrid AStar::findRegion(Tile start) const {
  PathGrid region;
  std::vector<Tile> open{start};
  while (!open.empty()) {
    const Tile tile = open.back();
    open.pop_back();
    if (!isMove(tile.x, tile.y) || region.get(tile.x, tile.y) == PathGrid::kFree) continue;
    region.set(tile.x, tile.y, PathGrid::kFree);
    for (const Tile& by : {Tile{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
      open.push_back({tile.x + by.x, tile.y + by.y});
  }
  return region;
}
