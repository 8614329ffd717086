// The islands and the ship on the map of the treasure islands.
#pragma once

#include <vector>

#include "core/CustomSuperAnimNode.h"
#include "data/MiniGameRows.h"
#include "engine/ui/Menu.h"

// Creates and starts one of the map's animations, such as "duck".
CustomSuperAnimNode* createSeaAnimation(const std::string& name);

class TreasureIsland : public Node {
 public:
  enum State { kNext, kArrived, kPassed, kAhead };  // kNext shows a sign, kArrived a box
  static TreasureIsland* create(const TreaSureIlandData& data, const Callback<void(Node*)>& tapped);
  bool init(const TreaSureIlandData& data, const Callback<void(Node*)>& tapped);
  void setState(State state);
  State getState() const { return state_; }
  int getSpot() const { return spot_; }
  Menu* getMenu() const { return menu_; }

 private:
  int spot_ = 0;
  State state_ = kAhead;
  Ptr<Menu> menu_;
  Ptr<Node> sign_, box_;
};

class TreasureShip : public Node {
 public:
  static TreasureShip* create();
  bool init() override;
  void anchorAt(int spot);  // places the ship where the voyage from `spot` begins; `sail` needs this first
  // Places the ship on its way. The voyage takes `whole` seconds, of which `remaining` are left.
  void sail(int64_t remaining, int64_t whole);

 private:
  std::vector<Point> way_;
  std::vector<std::pair<int, Ptr<Node>>> looks_;
};
