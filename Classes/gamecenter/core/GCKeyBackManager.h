// A list of open layers. The back key closes the one that is drawn in front.
#pragma once

#include <vector>

#include "engine/scene/Layer.h"

class GCKeyBackManagerDelegate {
 public:
  virtual ~GCKeyBackManagerDelegate() = default;
  virtual void closeByKeyBackManager() {}
};

class GCKeyBackManager {
 public:
  static GCKeyBackManager& Instance();

  void addKeyBackLayer(Layer* layer);  // also lets the layer receive keys
  void popKeyBackLayer();
  void removeKeyBackLayer(Layer* layer);
  Layer* topKeyBackLayer();  // the newest layer, or null
  void clearKeyBackLayers() { layers_.clear(); }
  // A layer calls this for the back key. Closes the layer and returns true if it is in front.
  bool keyBackAction(Layer* layer);

 private:
  std::vector<WeakPtr<Layer>> layers_;
};
