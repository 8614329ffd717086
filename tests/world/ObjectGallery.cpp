// Takes pictures of every object in its states and directions, and of farms and restaurants full of objects:
//   object_gallery DIRECTORY [places | TYPE...]
// With `places` it draws only the farms and restaurants, with TYPE only the objects of this type.
#include <array>
#include <filesystem>

#include "World.h"
#include "core/Marrowgate3.h"
#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "ui/MyView.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectKeepTable.h"
#include "world/Guest.h"

namespace {

struct Look {
  const char* name;
  int state, direction;
  bool installed = true;
};

std::vector<Look> looks(const FixedObjData& data) {
  std::vector<Look> all;
  const bool works = data.getMaterialNo() > 0 || data.getFoodNo() > 0;
  const int states = works ? 3 : data.getTouchRewardNo() > 0 ? 2 : 1;
  for (int state = 0; state < states; ++state) all.push_back({"", state, 0});
  for (int direction = 1; direction < data.getDirectionCount(); ++direction)
    all.push_back({"", 0, direction});
  if (data.getFixedType() == FixedObject::kField) all.push_back({"", 0, 0, false});
  return all;
}

// Draws all looks of one object side by side.
void line(World& world, Node* sheet, int no, float x, float y) {
  constexpr float kWidth = 84, kHeight = 108;
  const FixedObjData& data = *DataManager::Instance().getFixedObjData(no);
  MyView::createSLabel(sheet, data.getName(), "client_fonts/NotoSans-Regular.ttf", 11, {0, 1}, {x, y});
  for (const Look& look : looks(data)) {
    FixedObject* object = FixedObject::create(&world, world.areas().areaAt(data.getAreaType()), no, 0, false);
    object->setIsInstalled(look.installed);
    object->setDirection(look.direction);
    object->setState(look.state);
    const Size& size = object->getContentSize();
    object->setScale(std::min({0.9f, kWidth / size.width, kHeight / size.height * 1.3f}));
    object->setPosition({x + kWidth / 2, y});
    sheet->addChild(object);
    x += kWidth;
  }
}

void shoot(World& world, const std::string& directory, int type) {
  std::vector<int> numbers;
  DataManager::Instance().runQuery("SELECT no FROM fixedObjectT WHERE type=? ORDER BY cost", numbers, {type});
  constexpr size_t kRows = 4, kColumns = 2;
  const Size window = Director::instance().getWinSize();
  for (size_t first = 0; first < numbers.size(); first += kRows * kColumns) {
    Node* sheet = Node::create();
    world.scene()->addChild(sheet, 100);
    sheet->addChild(ColorLayer::create({190, 214, 150, 255}));
    const size_t end = std::min(numbers.size(), first + kRows * kColumns);
    for (size_t i = first; i < end; ++i) {
      const size_t place = i - first;
      line(world, sheet, numbers[i], static_cast<float>(place / kRows) * window.width / kColumns,
           window.height * (1 - static_cast<float>(place % kRows + 1) / kRows) + 16);
    }
    world.wait(0.6f);
    world.shot(directory + "/" + std::to_string(type) + "_" + std::to_string(first / kRows / kColumns) +
               ".png");
    sheet->removeFromParent();
  }
}

FixedObject::Growth growth(int state, int care) {
  const int64_t now = MyUtil::gettimeofdaysec();
  return {.state = state,
          .start = now - 300,
          .end = state == 1 ? now + 300 : now,
          .careState = care,
          .careUserId = "buddy",
          .careUserNickname = "Buddy",
          .careStart = now - 10};
}

// Draws farm and restaurant with objects that show balloons, bars and menus.
void marks(const std::string& directory, bool visiting) {
  Marrowgate3::getInstance().setGameType(visiting ? Marrowgate3::kBuddy : Marrowgate3::kOwn);
  const std::string name = directory + (visiting ? "/visit_" : "/own_");
  {
    World world(Area::kFarm, 5);
    int x = 3;
    for (int care = 0; care < 6; ++care, x += 4) {
      for (int state = 1; state < 3; ++state) world.place(20010, x, state * 5)->setGrow(growth(state, care));
    }
    world.place(60050, 3, 15);
    FixedObject* busy = world.place(30010, 7, 15);
    busy->setGrow(growth(2, 0));
    world.place(50000, 11, 15);
    world.settle();
    world.wait(1);
    busy->startProgressBar();
    busy->setProgress(2, 3);
    world.shot(name + "farm.png");
    FixedObject* moved = world.place(50010, 15, 15);
    world.area().editFixedObject(moved);
    world.area().setState(Area::kEdit);
    world.wait(1);
    world.shot(name + "edit.png");
  }
  World world(Area::kStore, 5);
  int x = 2;
  for (int care = 0; care < 6; ++care, x += 3) {
    for (int state = 0; state < 3; ++state)
      world.place(90000 + 10 * care, x, 2 + state * 4, state == 1)->setGrow(growth(state, care));
  }
  int sold = 0;
  for (int food : {201, 301, 401}) {
    auto* table = static_cast<FixedObjectKeepTable*>(world.place(120010, x, 2));
    table->addFood(food, sold == 0 ? 0 : 45);
    table->setFoodSell(sold, 0);
    sold += 8;
    x += 3;
  }
  world.settle();
  world.wait(1);
  world.shot(name + "store.png");
  world.area().insertFixedObject(FixedObject::create(&world, &world.area(), 160020, 0, false));
  world.area().setState(Area::kInsert);
  world.wait(1);
  world.shot(name + "insert.png");
}

// Draws floor tiles, wallpaper, decorations, fences, and people on chairs.
void rooms(const std::string& directory) {
  {
    World world(Area::kStore, 2);
    for (int i = 0; i < 7; ++i) {
      world.place(160000 + 10 * i, 1 + 2 * i, 1, 0);
      world.place(160000 + 10 * i, 1, 1 + 2 * i, 1);
    }
    int x = 3;
    for (int no = 180000; no <= 180060; no += 10, x += 2) {
      world.place(no, x, 1, 0);
      world.place(no, 1, x, 1);
    }
    for (int i = 0; i < 7; ++i) {
      for (int j = 0; j < 3; ++j) world.place(170000 + 10 * i, 5 + 2 * i, 5 + 2 * j);
    }
    for (int i = 0; i < 4; ++i) {
      const int across = 3 + 6 * i - i / 3 * 2;
      world.place(140000 + 20 * i, across, 15);
      for (const auto& [dx, dy, direction] : {std::array{-2, 0, 1}, {2, 0, 3}, {0, 2, 2}, {0, -2, 0}}) {
        auto* chair =
            dynamic_cast<FixedObjectChair*>(world.place(150000 + 20 * i, across + dx, 15 + dy, direction));
        if (!chair || i == 3) continue;
        auto* guest = GuestObject::create(DataManager::Instance().getGuestNoRand(), &world.store());
        guest->setState(ChaObject::kEating);
        chair->addGuest(guest);
      }
    }
    world.settle();
    world.wait(1);
    world.shot(directory + "/rooms_store.png");
  }
  World world(Area::kFarm, 2);
  for (int i = 0; i < 5; ++i) {
    for (int j = 0; j < 2; ++j) world.place(200000 + 10 * i, 5 + 2 * i, 5 + 2 * j);
  }
  for (int i = 0; i < 4; ++i) {
    for (int j = 0; j < 3; ++j) {
      world.place(210000 + 10 * i, 3 + 2 * j, 11 + 2 * i);
      world.place(210000 + 10 * i, 11 + 2 * i, 11 + 2 * j, 1);
    }
  }
  for (int i = 0; i < 5; ++i) world.place(40000 + 10 * i, 3 + 4 * i, 1);
  world.settle();
  world.wait(1);
  world.shot(directory + "/rooms_farm.png");
}

}  // namespace

int main(int count, char** arguments) {
  const std::string directory = count > 1 ? arguments[1] : "objects";
  std::filesystem::create_directories(directory);
  if (count < 3 || std::string(arguments[2]) == "places") {
    for (bool visiting : {false, true}) marks(directory, visiting);
    Marrowgate3::getInstance().setGameType(Marrowgate3::kOwn);
    rooms(directory);
  }
  World world(Area::kStore, 5);
  if (count < 3) {
    for (int type = 1; type <= 27; ++type) shoot(world, directory, type);
  }
  for (int i = 2; i < count; ++i) shoot(world, directory, atoi(arguments[i]));
}
