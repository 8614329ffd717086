// What lies on the sea of the treasure islands: the islands, and the ship on its way between them.
#pragma once

#include <vector>

#include "core/CustomSuperAnimNode.h"
#include "data/MiniGameRows.h"
#include "engine/ui/Menu.h"

// One of the islands' animations by its name, as "duck". It runs already.
CustomSuperAnimNode* createSeaAnimation(const std::string& name);

class TreasureIsland : public Node {
 public:
  enum State { kNext, kArrived, kPassed, kAhead };  // a sign calls the ship, a box waits to be opened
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
  void anchorAt(int spot);  // and takes the way from there to the next island
  // Places the ship on that way by the time that remains of the whole voyage.
  void sail(int64_t remaining, int64_t whole);

 private:
  std::vector<Point> way_;
  std::vector<std::pair<int, Ptr<Node>>> looks_;
};
