// Holds the farm and the restaurant, and shows one of them.
#pragma once

#include <array>

#include "engine/scene/Layer.h"
#include "world/Area.h"

class AreaMultiplex : public Layer {
 public:
  static AreaMultiplex* create(Area* farm, Area* store);
  bool init(Area* farm, Area* store);
  Area* getCurrentArea() const { return areas_[selected_]; }
  Area* areaAt(int type) const { return areas_[type == Area::kStore]; }
  void switchTo(int type);
  // Slides the area of this type in, then calls `end`.
  void switchToWithAction(int type, const Callback<void()>& end);
  bool getIsSwitching() const { return switching_; }

 private:
  std::array<Ptr<Area>, 2> areas_;
  int selected_ = Area::kFarm;
  bool switching_ = false;
};
