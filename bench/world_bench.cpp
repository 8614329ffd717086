// Measures the game logic of a full restaurant: the largest map, 600 objects, 60 guests. Limits: 4 ms for the
// step that runs once a second, and 4 ms to refresh the grids for path finding after one object has moved.
#include <benchmark/benchmark.h>

#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "world/FixedObjectKeepTable.h"
#include "world/Guest.h"
#include "world/World.h"

namespace {

constexpr int kLevel = 8, kSide = 44;
constexpr int kObjects = 600, kGuests = 60;

// Places buffets, stoves and counters at the back, tables with four chairs in front, then floor tiles until
// there are 600 objects.
void furnish(World& world) {
  for (int x = 3; x < kSide; x += 4) {
    world.place(x % 8 == 3 ? 130000 : 90000 + x % 9 * 10, x, 5);
    if (auto* table = dynamic_cast<FixedObjectKeepTable*>(world.place(120000, x, 1)))
      table->addFood(201, 50000);
  }
  for (int y = 11; y < kSide - 4; y += 7) {
    for (int x = 3; x < kSide - 3; x += 7) {
      world.place(140000, x, y);
      world.place(150000, x, y + 2, 2);
      world.place(150000, x + 2, y, 3);
      world.place(150000, x, y - 2, 0);
      world.place(150000, x - 2, y, 1);
    }
  }
  for (int i = 0; world.store().getFixedObjects().size() < kObjects; ++i)
    world.place(170000, 1 + i * 2 % kSide, 1 + i * 2 / kSide * 2);
  world.settle();
}

World& fullRestaurant() {
  static World world(Area::kStore, kLevel);
  static const bool ready = [] {
    furnish(world);
    for (int i = 0; i < kGuests; ++i) {
      world.store().insertGuest();
      world.wait(0.5f);
    }
    return true;
  }();
  (void)ready;
  return world;
}

void oneSecond(benchmark::State& state) {
  AreaStore& store = fullRestaurant().store();
  for (auto _ : state) store.step(1);
}
BENCHMARK(oneSecond)->Name("one second's step (limit 4 ms)")->Unit(benchmark::kMillisecond);

void sixtyWays(benchmark::State& state) {
  AreaStore& store = fullRestaurant().store();
  AStar finder;
  finder.setMap(store.getAStarMapField(), kSide, kSide);
  for (auto _ : state) {
    for (int i = 0; i < kGuests; ++i)
      benchmark::DoNotOptimize(
          finder.findPath({4, kSide}, {MyUtil::random_int(0, 43), MyUtil::random_int(0, 43)}));
  }
}
BENCHMARK(sixtyWays)->Name("60 ways from the door to anywhere")->Unit(benchmark::kMillisecond);

void refreshGrids(benchmark::State& state) {
  AreaStore& store = fullRestaurant().store();
  for (auto _ : state) store.refreshAStarMapAll();
}
BENCHMARK(refreshGrids)->Name("grids after one object has moved (limit 4 ms)")->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
