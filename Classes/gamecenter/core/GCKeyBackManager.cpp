#include "gamecenter/core/GCKeyBackManager.h"

#include <algorithm>

namespace {

// On the way from the scene down to `node`, the index of each node among its siblings.
std::vector<std::ptrdiff_t> depthOf(const Node* node) {
  std::vector<std::ptrdiff_t> depth;
  for (; node->getParent(); node = node->getParent()) {
    const auto& siblings = node->getParent()->getChildren();
    depth.insert(depth.begin(), std::find(siblings.begin(), siblings.end(), node) - siblings.begin());
  }
  return depth;
}

}  // namespace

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
  // A hidden layer counts as behind all others.
  const auto isBehind = [](const WeakPtr<Layer>& one, const WeakPtr<Layer>& other) {
    if (!one || !one->isShown()) return other && other->isShown();
    return other && other->isShown() && depthOf(one.get()) < depthOf(other.get());
  };
  const auto front = std::max_element(layers_.begin(), layers_.end(), isBehind);
  if (front == layers_.end() || front->get() != layer) return false;
  auto* delegate = dynamic_cast<GCKeyBackManagerDelegate*>(layer);
  if (delegate) delegate->closeByKeyBackManager();
  return delegate != nullptr;
}
