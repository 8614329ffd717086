// The farm: plots, trees, pens and jetties under a sky with weather.
#pragma once

#include "world/Area.h"

class CloudLayer;

class AreaFarm : public Area {
 public:
  static void preparePictures();  // starts to load the background pictures
  static AreaFarm* create(AreaDelegate* delegate);
  bool init(AreaDelegate* delegate);
  void setWeather(int weather) override;  // 2: rain, 3: snow, others: plain clouds
  void updateAreaInfo() override;
  void onAreaLevelUpdate(int farmLevel, int storeLevel) override;

 protected:
  void layOut() override;
  void setObjectsVisible(bool visible) override;

 private:
  void layOutEdges();

  Ptr<Node> edges_;
  Ptr<CloudLayer> clouds_;
  Ptr<CustomSuperAnimNode> scenery_;
};
