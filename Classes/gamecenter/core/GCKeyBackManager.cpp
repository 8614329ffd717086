#include "gamecenter/core/GCKeyBackManager.h"

#include <algorithm>

GCKeyBackManager& GCKeyBackManager::Instance() {
  static GCKeyBackManager manager;
  return manager;
}

void GCKeyBackManager::addKeyBackLayer(Layer* layer) {
  removeKeyBackLayer(layer);
  layer->setKeypadEnabled(true);
  layers_.push_back(layer);
}

void GCKeyBackManager::popKeyBackLayer() {
  if (Layer* top = topKeyBackLayer()) removeKeyBackLayer(top);
}

void GCKeyBackManager::removeKeyBackLayer(Layer* layer) {
  auto place =
      std::find_if(layers_.begin(), layers_.end(), [&](const auto& entry) { return entry.get() == layer; });
  if (place == layers_.end()) return;
  layer->setKeypadEnabled(false);
  layers_.erase(place);
}

Layer* GCKeyBackManager::topKeyBackLayer() {
  while (!layers_.empty() && !layers_.back()) layers_.pop_back();
  return layers_.empty() ? nullptr : layers_.back().get();
}

bool GCKeyBackManager::keyBackAction(Layer* layer) {
  // One whose page has left the scene no longer stands in the way.
  auto top = std::find_if(layers_.rbegin(), layers_.rend(),
                          [](const auto& entry) { return entry && entry->isRunning(); });
  if (top == layers_.rend() || top->get() != layer) return false;
  auto* delegate = dynamic_cast<GCKeyBackManagerDelegate*>(layer);
  if (delegate) delegate->closeByKeyBackManager();
  return delegate != nullptr;
}
