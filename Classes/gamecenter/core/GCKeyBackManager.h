// The open layers that the back key may close, the newest last. A press closes the one that lies in front.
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

  void addKeyBackLayer(Layer* layer);     // also switches the layer's keys on
  void popKeyBackLayer();                 // the newest
  void removeKeyBackLayer(Layer* layer);  // wherever it stands
  Layer* topKeyBackLayer();               // the newest, null when there is none
  void clearKeyBackLayers() { layers_.clear(); }
  // For a layer's key handler: closes the layer when it lies in front. True when it has.
  bool keyBackAction(Layer* layer);

 private:
  std::vector<WeakPtr<Layer>> layers_;  // null for a layer that was destroyed
};
