// The farm: plots, trees, pens and jetties under a sky with weather.
#pragma once

#include "world/Area.h"

class AreaFarm : public Area {
 public:
  static AreaFarm* create(AreaDelegate* delegate);
  bool init(AreaDelegate* delegate);
  void setMapLevel(int level) override;
  void setWeather(int weather) override;
  void updateAreaInfo() override;
  void onAreaLevelUpdate(int farmLevel, int storeLevel) override;
};
