// The kinds of objects on farms and in restaurants: the field "type" of their records. A new kind needs a tab
// in menu/MarketMenu.cpp and, when it does something, a class in world/ObjectKinds.cpp.
#pragma once

struct ObjectKind {
  enum : int {
    FarmPen = 1,
    FarmSeed,
    FruitTree,
    FishingPlace,
    Storage,
    Building,
    FarmDecoration,
    Landscape,
    MainCookTable,
    SideCookTable,
    DrinkCookTable,
    KeepTable,
    SellTable,
    Table,
    Chair,
    WallTile,
    BottomTile,
    WallDecoration,
    BottomDecoration,
    FarmTile,
    Fence,
    // Staff of the restaurant:
    Manager,      // allows more keep tables
    Chef,         // allows more cook tables
    Escort,       // lets guests order faster
    Digest,       // lets guests eat faster
    Entertainer,  // raises the tips
    Headhunter,   // lets the player send more cooks to friends
  };
};

constexpr bool isField(int kind) { return kind >= ObjectKind::FarmPen && kind <= ObjectKind::FishingPlace; }
constexpr bool isOnFarm(int kind) {
  return (kind >= ObjectKind::FarmPen && kind <= ObjectKind::Landscape) || kind == ObjectKind::FarmTile ||
         kind == ObjectKind::Fence;
}
constexpr bool isHouse(int kind) { return kind == ObjectKind::Storage || kind == ObjectKind::Building; }
constexpr bool isCookTable(int kind) {
  return kind >= ObjectKind::MainCookTable && kind <= ObjectKind::DrinkCookTable;
}
constexpr bool isKeepTable(int kind) { return kind == ObjectKind::KeepTable; }
constexpr bool isStaff(int kind) { return kind >= ObjectKind::Manager && kind <= ObjectKind::Headhunter; }
// Tiles cover floors, the lawn and walls.
constexpr bool isTile(int kind) {
  return kind == ObjectKind::WallTile || kind == ObjectKind::BottomTile || kind == ObjectKind::FarmTile;
}

constexpr int kindOfObject(int no) { return no / 10000; }

// Single objects that the game treats in a special way.
struct ObjectNo {
  enum : int {
    Restaurant = 60000,
    HarvestHouse = 60050,
    FarmMessageBoard = 70470,
    FarmLetterPost = 70471,
    MenuBoard = 190480,
    GuestBook = 190481,
    DeliveryStand = 190650,
  };
};
constexpr bool isMessageBoard(int no) {
  return no == ObjectNo::FarmMessageBoard || no == ObjectNo::FarmLetterPost || no == ObjectNo::MenuBoard ||
         no == ObjectNo::GuestBook;
}
