#include "engine/graphics/SuperAnimNode.h"

#include <cmath>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/graphics/SpriteFrame.h"
#include "engine/graphics/SuperAnimDefinition.h"
#include "engine/services/Files.h"

namespace {

using Definition = std::shared_ptr<const SuperAnimDefinition>;

bool readFile(const std::string& name, std::string& bytes) { return Files::instance().read(name, bytes); }

SuperAnimReader& reader() {
  static SuperAnimReader reader = readFile;
  return reader;
}

std::unordered_map<std::string, Definition>& definitions() {
  static std::unordered_map<std::string, Definition> definitions;
  return definitions;
}

Definition findDefinition(const std::string& name) {
  auto known = definitions().find(name);
  if (known != definitions().end()) return known->second;
  std::string bytes;
  if (!reader()(name, bytes)) return nullptr;
  Definition parsed = parseSuperAnim(bytes);
  if (parsed) definitions()[name] = parsed;
  return parsed;
}

uint8_t multiply(int a, int b) { return static_cast<uint8_t>((a * b + 127) / 255); }

ColorA multiply(const ColorA& a, const ColorA& b) {
  return {multiply(a.r, b.r), multiply(a.g, b.g), multiply(a.b, b.b), multiply(a.a, b.a)};
}

}  // namespace

void setSuperAnimReader(SuperAnimReader newReader) {
  reader() = newReader ? std::move(newReader) : SuperAnimReader(readFile);
}

void clearSuperAnimDefinitions() { definitions().clear(); }

SuperAnimNode::SuperAnimNode() { setAnchorPoint(0.5f, 0.5f); }

bool SuperAnimNode::init(const std::string& name, const std::string& sheet) {
  if (!Node::init()) return false;
  name_ = name;
  sheet_ = sheet;
  definition_ = findDefinition(name);
  if (!definition_ || !tryLoadSpriteSheet()) {
    if (definition_) tryUnloadSpirteSheet();
    messageBox("Can't load the SuperAnim " + name + ".", "Error");
    return false;
  }
  findPictures();
  setContentSize(definition_->box.size);
  return true;
}

void SuperAnimNode::findPictures() {
  pictures_.clear();
  std::string missing;
  for (const SuperAnimImage& image : definition_->images) {
    std::string name = directoryOf(name_) + image.name;
    Picture& picture = pictures_.emplace_back();
    picture.frame = SpriteFrameCache::instance().get(name);
    if (!picture.frame) {
      if (missing.empty()) missing = name;
      continue;
    }
    const Size own = picture.frame->getSize();
    const Size& size = image.size.width > 0 && image.size.height > 0 ? image.size : own;
    if (own.width <= 0 || own.height <= 0) continue;
    const float x = size.width / own.width, y = size.height / own.height;
    const Rect box = picture.frame->getBox();
    picture.source = picture.frame->rect;
    picture.box = {box.minX() * x, box.minY() * y - size.height, box.size.width * x, box.size.height * y};
  }
  if (!missing.empty()) logLine("SUPERANIM - %s lacks the picture %s", name_.c_str(), missing.c_str());
}

bool SuperAnimNode::tryLoadSpriteSheet() {
  std::string sheet = sheet_.empty() ? name_.substr(0, name_.rfind('.')) + ".plist" : sheet_;
  if (SpriteFrameCache::instance().isLoaded(sheet)) return true;
  // An animation without its own sheet takes its pictures from the loaded sheets.
  if (sheet_.empty() && !hasFile(sheet)) return true;
  return SpriteFrameCache::instance().add(sheet);
}

void SuperAnimNode::tryUnloadSpirteSheet() {
  if (!sheet_.empty()) SpriteFrameCache::instance().remove(sheet_);
}

bool SuperAnimNode::hasFile(const std::string& path) { return Files::instance().exists(path); }

bool SuperAnimNode::play() {
  if (!definition_ || definition_->sections.empty()) return false;
  start(0);
  return true;
}

bool SuperAnimNode::playSection(const std::string& section, float ahead) {
  int index = findSection(section);
  if (index < 0) return false;
  start(index, ahead);
  return true;
}

const std::string& SuperAnimNode::getSection() const {
  static const std::string none;
  return section_ < 0 ? none : definition_->sections[section_].name;
}

int SuperAnimNode::findSection(const std::string& name) const {
  if (!definition_) return -1;
  const auto& sections = definition_->sections;
  for (size_t i = 0; i < sections.size(); ++i) {
    if (sections[i].name == name) return static_cast<int>(i);
  }
  return -1;
}

void SuperAnimNode::start(int section, float ahead) {
  section_ = section;
  const auto& [name, first, last] = definition_->sections[section];
  frame_ = static_cast<float>(first) + ahead * static_cast<float>(last - first);
  playing_ = true;
  paused_ = false;
}

void SuperAnimNode::pauseAnimation() { paused_ = true; }

void SuperAnimNode::resumeAnimation() { paused_ = false; }

void SuperAnimNode::onEnter() {
  Node::onEnter();
  schedule(&SuperAnimNode::advance);
}

void SuperAnimNode::advance(float elapsed) {
  if (!playing_ || paused_) return;
  float before = std::floor(frame_);
  frame_ += static_cast<float>(definition_->frameRate) * elapsed;
  int last = definition_->sections[section_].last;
  if (std::floor(frame_) == before || frame_ < static_cast<float>(last)) return;
  frame_ = static_cast<float>(last);
  onSectionEnd();
}

void SuperAnimNode::draw(Renderer& renderer, const Transform& world) {
  if (!definition_ || getOpacity() == 0) return;
  const SuperAnimDefinition& animation = *definition_;
  const Rect& box = animation.box;
  Transform stage = {1, 0, 0, 1, -box.minX(), box.minY() + box.size.height};
  if (flippedX_) stage = {-1, 0, 0, 1, box.maxX(), stage.ty};
  stage = upright(world) * stage;
  ColorA tint(getColor(), getOpacity());
  for (const SuperAnimObject& object : animation.pictures[animation.frames[static_cast<size_t>(frame_)]]) {
    const Picture& picture = pictures_[object.image];
    if (!picture.frame || object.color.a == 0) continue;
    renderer.picture(picture.frame->getTexture(), picture.source, picture.box, stage * object.place,
                     multiply(object.color, tint));
  }
}
