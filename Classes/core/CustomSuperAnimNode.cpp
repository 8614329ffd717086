#include "core/CustomSuperAnimNode.h"

#include <cmath>

#include "core/ResourcePack.h"
#include "engine/base/Log.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/services/Files.h"

namespace {

bool readAnimation(const std::string& name, std::string& bytes) {
  if (const ResourceNode* node = RpkCache::sharedRpkCache().resourceNodeByName(name)) {
    bytes = node->getBytes();
    return true;
  }
  return Files::instance().read(name, bytes);
}

}  // namespace

CustomSuperAnimNode* CustomSuperAnimNode::create(const std::string& sam) {
  return create(sam, std::string());
}
CustomSuperAnimNode* CustomSuperAnimNode::create(const std::string& sam, const EndCallback& callback) {
  return create(sam, std::string(), callback);
}
CustomSuperAnimNode* CustomSuperAnimNode::create(const std::string& sam, const std::string& sheet,
                                                 const EndCallback& callback) {
  CustomSuperAnimNode* node = create(sam, sheet);
  if (node) node->setCallback(callback);
  return node;
}
CustomSuperAnimNode* CustomSuperAnimNode::create(const std::string& sam, const std::string& sheet) {
  setSuperAnimReader(readAnimation);
  return make<CustomSuperAnimNode>(sam, sheet);
}

bool CustomSuperAnimNode::Play() {
  loop_ = play();
  return loop_;
}

bool CustomSuperAnimNode::PlaySection(const std::string& section, float ahead) {
  if (!playSection(section, ahead)) return false;
  loop_ = false;
  return true;
}

// Steps of the golden ratio spread the starting points evenly over the section.
bool CustomSuperAnimNode::PlayOutOfStep(const std::string& section) {
  static float ahead = 0;
  ahead = std::fmod(ahead + 0.618f, 1.f);
  return PlaySection(section, ahead);
}

void CustomSuperAnimNode::onSectionEnd() {
  if (callback_) {
    EndCallback callback = std::exchange(callback_, nullptr);
    return callback(this);
  }
  if (loop_) {
    Play();
  } else {
    PlaySection(std::string(getSection()));
  }
}

bool CustomSuperAnimNode::containsTouch(Touch* touch) {
  if (!containsWorldPoint(touch->getLocation()) || !hitsPixel(this, touch->getLocation())) return false;
  logLine("objectTouched");
  return true;
}

// A clipped node does not draw its children.
void CustomSuperAnimNode::visit(Renderer& renderer, const Transform& parent) {
  if (!clipped_) return SuperAnimNode::visit(renderer, parent);
  if (!isVisible()) return;
  Transform world = parent * getParentTransform();
  renderer.pushClip({{}, getContentSize()}, world);
  draw(renderer, world);
  renderer.popClip();
}
