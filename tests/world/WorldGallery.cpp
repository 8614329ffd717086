// world_gallery DIRECTORY: takes pictures of farm and restaurant to look at.
#include <filesystem>

#include "World.h"
#include "world/FixedObjectKeepTable.h"
#include "world/Street.h"

namespace {

std::string directory;

void shoot(World& world, const std::string& name) { world.shot(directory + "/" + name + ".png"); }

FixedObjectKeepTable* placeFood(World& world, int x, int y, int foodNo) {
  auto* table = dynamic_cast<FixedObjectKeepTable*>(world.place(120000, x, y));
  if (table) table->addFood(foodNo, 50);
  return table;
}

void furnish(World& world) {
  world.place(90000, 2, 2);
  world.place(90010, 5, 2);
  placeFood(world, 9, 2, 201);
  placeFood(world, 12, 2, 202);
  world.place(130000, 5, 6);
  for (int x : {5, 11}) {
    world.place(140000, x, 11);
    world.place(150000, x - 2, 11, 1);
    world.place(150000, x + 2, 11, 3);
    world.place(150000, x, 13, 2);
    world.place(150000, x, 9, 0);
  }
  world.place(190650, 15, 15);
  world.settle();
}

void restaurant() {
  World world(Area::kStore);
  shoot(world, "store_empty");
  furnish(world);
  world.wait(1);
  shoot(world, "store_furnished");
  for (int i = 0; i < 6; ++i) {
    world.store().insertGuest();
    world.wait(4);
    world.store().step(4);
    shoot(world, "store_guests_" + std::to_string(i));
  }
  world.wait(12);
  shoot(world, "store_eating");
  const Size window = world.store().getTileSize();
  world.store().setScaleWithCenter(0.1f, {window.width, window.height});
  world.wait(0.1f);
  shoot(world, "store_whole");
}

void farm() {
  World world(Area::kFarm);
  world.place(50000, 15, 5);
  world.place(10000, 3, 5);
  world.place(20000, 3, 9);
  world.place(60000, 8, 8);
  world.settle();
  world.farm().setWeather(2);
  world.wait(25);
  shoot(world, "farm");
  world.farm().setScaleWithCenter(0.1f, {});
  world.wait(0.1f);
  shoot(world, "farm_whole");
}

void landscapes() {
  struct Window {
    int width, height;
  };
  for (const Window& window : {Window{1024, 768}, {2340, 1080}}) {
    for (int area : {Area::kFarm, Area::kStore}) {
      World world(area, 8, window.width, window.height);
      const std::string name = (area ? "store_" : "farm_") + std::to_string(window.width);
      shoot(world, name);
      world.area().setScaleWithCenter(0, {});
      world.wait(0.1f);
      shoot(world, name + "_whole");
      world.area().setScaleWithCenter(1, {});
      shoot(world, name + "_corner");
    }
  }
}

}  // namespace

int main(int count, char** arguments) {
  directory = count > 1 ? arguments[1] : "world";
  std::filesystem::create_directories(directory);
  restaurant();
  farm();
  landscapes();
}
