// The open layers that the back key may close, the topmost last. Only the top one closes.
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
  void popKeyBackLayer();                 // the top one
  void removeKeyBackLayer(Layer* layer);  // wherever it stands
  Layer* topKeyBackLayer();               // null when there is none
  void clearKeyBackLayers() { layers_.clear(); }
  // For a layer's key handler: closes the layer when it is the top. Answers whether it did.
  bool keyBackAction(Layer* layer);

 private:
  std::vector<WeakPtr<Layer>> layers_;  // one that was destroyed has left the stack
};
