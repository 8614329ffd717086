// Farm and restaurant without the game's scene and without a server, for tests and pictures:
//   World world(Area::kStore, 3);
//   world.place(140000, 9, 8);
//   world.settle();
//   world.shot("table.png");
#pragma once

#include <string>
#include <vector>

#include "support/Play.h"
#include "world/AreaFarm.h"
#include "world/AreaMultiplex.h"
#include "world/AreaStore.h"

class World : public Play, public AreaDelegate {
 public:
  explicit World(int areaType, int level = 1, int width = 1280, int height = 720);
  ~World() override;

  AreaFarm& farm() const { return *farm_; }
  AreaStore& store() const { return *store_; }
  Area& area() const { return *areas_->getCurrentArea(); }
  AreaMultiplex& areas() const { return *areas_; }
  // Returns null for an unknown number. Call `settle` after placing the last object.
  FixedObject* place(int no, int x, int y, int direction = 0);
  void settle();
  Point find(const FixedObject& object) const;  // where to tap the object on the screen

  // A text for each call of the functions below, as "hide" for removeUIAll.
  std::vector<std::string> events;
  void touch_result(Node* object) override;
  void touch_result_empty() override { events.emplace_back("empty"); }
  void endObjectStateWindow() override { events.emplace_back("nothing"); }
  void removeUIAll() override { events.emplace_back("hide"); }
  void refreshUI() override { events.emplace_back("show"); }
  void fixedObjectMenuCallback(FixedObject* object, int tag) override;
  void dropObjectCallback(DropObject* drop) override;

 private:
  Ptr<AreaFarm> farm_;
  Ptr<AreaStore> store_;
  Ptr<AreaMultiplex> areas_;
  int lastKey_ = 0;
};
