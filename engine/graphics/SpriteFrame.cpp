#include "engine/graphics/SpriteFrame.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/Files.h"

namespace {
constexpr const char* kPacked = "pvr.ccz";

std::array<float, 4> readNumbers(const std::string& text) {
  std::array<float, 4> numbers{};
  const char* at = text.c_str();
  for (float& number : numbers) {
    char* end = nullptr;
    number = std::strtof(at, &end);
    if (!std::isfinite(number)) number = 0;
    at = end;
  }
  return numbers;
}

std::string withEnding(const std::string& path, const std::string& ending) {
  return path.substr(0, path.rfind('.') + 1) + ending;
}

Texture* loadTexture(const std::string& path) {
  if (Texture* texture = TextureCache::instance().add(path)) return texture;
  if (!path.ends_with(kPacked)) return nullptr;
  return TextureCache::instance().add(path.substr(0, path.size() - std::string(kPacked).size()) + "png");
}

bool hasTexture(const std::string& path) {
  const Files& files = Files::instance();
  return files.exists(path) ||
         (path.ends_with(kPacked) &&
          files.exists(path.substr(0, path.size() - std::string(kPacked).size()) + "png"));
}

SpriteFrame* readFrame(const Json::Value& entry, float scale) {
  auto [x, y, width, height] = readNumbers(Value::text(entry, "rect"));
  SpriteFrame* frame = make<SpriteFrame>();
  frame->rect = {x, y, width, height};
  frame->untrimmedWidth = width;
  frame->untrimmedHeight = height;
  frame->pixelsPerPoint = scale;
  if (!Value::member(entry, "size").isNull()) {
    auto size = readNumbers(Value::text(entry, "size"));
    auto offset = readNumbers(Value::text(entry, "offset"));
    frame->untrimmedWidth = size[0];
    frame->untrimmedHeight = size[1];
    frame->offset = {offset[0], offset[1]};
  }
  return frame;
}
}  // namespace

SpriteFrame* SpriteFrame::create(Texture* texture) {
  if (!texture) return nullptr;
  return create(texture, {0, 0, static_cast<float>(texture->getPixelWidth()),
                          static_cast<float>(texture->getPixelHeight())});
}

SpriteFrame* SpriteFrame::create(Texture* texture, const Rect& pixels) {
  if (!texture) return nullptr;
  Rect whole(0, 0, static_cast<float>(texture->getPixelWidth()),
             static_cast<float>(texture->getPixelHeight()));
  SpriteFrame* frame = make<SpriteFrame>();
  frame->texture = texture;
  frame->rect = pixels.intersection(whole);
  frame->untrimmedWidth = frame->rect.size.width;
  frame->untrimmedHeight = frame->rect.size.height;
  frame->pixelsPerPoint = texture->getPixelsPerPoint();
  return frame;
}

Size SpriteFrame::getSize() const {
  return {untrimmedWidth / pixelsPerPoint, untrimmedHeight / pixelsPerPoint};
}

Rect SpriteFrame::getBox() const {
  float bottom = untrimmedHeight - offset.y - rect.size.height;
  return {offset.x / pixelsPerPoint, bottom / pixelsPerPoint, rect.size.width / pixelsPerPoint,
          rect.size.height / pixelsPerPoint};
}

SpriteFrameCache& SpriteFrameCache::instance() {
  static auto* cache = new SpriteFrameCache;  // never destroyed, since objects may use it at exit
  return *cache;
}

void SpriteFrameCache::prepare(const std::string& plist) const {
  TextureCache::instance().prepare(withEnding(plist, kPacked));
}

bool SpriteFrameCache::add(const std::string& plist) { return add(plist, {}); }

bool SpriteFrameCache::add(const std::string& plist, const std::string& texturePath) {
  const auto known = sheets_.find(plist);
  if (known == sheets_.end() || known->second.frames.empty()) {
    Sheet fresh;
    fresh.texturePath = texturePath;
    if (!read(plist, fresh)) return false;
    fresh.users = known == sheets_.end() ? 0 : known->second.users;
    fresh.used = now_;
    sheets_[plist] = std::move(fresh);
    grown_ = true;
  }
  Sheet& sheet = sheets_[plist];
  ++sheet.users;
  name(sheet);
  return true;
}

void SpriteFrameCache::name(Sheet& sheet) {
  if (std::exchange(sheet.named, true)) return;
  for (const auto& [name, frame] : sheet.frames) names_[name].push_back({&sheet, frame});
}

void SpriteFrameCache::unname(Sheet& sheet) {
  if (!std::exchange(sheet.named, false)) return;
  for (const auto& [name, frame] : sheet.frames) {
    const auto holders = names_.find(name);
    std::erase_if(holders->second, [&](const Named& named) { return named.frame == frame; });
    if (holders->second.empty()) names_.erase(holders);
  }
}

bool SpriteFrameCache::read(const std::string& plist, Sheet& sheet) {
  if (!Files::instance().exists(plist)) return false;
  Json::Value list = Value::plist(plist);
  const Json::Value& frames = Value::member(list, "frames");
  if (!frames.isObject() || frames.empty()) {
    logLine("The sheet \"%s\" cannot be read", plist.c_str());
    return false;
  }
  if (sheet.texturePath.empty()) {
    std::string named = Value::text(list, "texture");
    sheet.texturePath = staysInside(named) ? directoryOf(plist) + named : withEnding(plist, kPacked);
  }
  if (!hasTexture(sheet.texturePath)) {
    logLine("The sheet \"%s\" has no picture", plist.c_str());
    return false;
  }
  float scale = static_cast<float>(Value::real(list, "scale", 1));
  if (!(scale > 0.01f && scale < 100)) scale = 1;
  for (const std::string& name : frames.getMemberNames()) {
    SpriteFrame* frame = readFrame(frames[name], scale);
    frame->name = name;
    sheet.frames[name] = frame;
  }
  return true;
}

void SpriteFrameCache::remove(const std::string& plist) {
  auto found = sheets_.find(plist);
  if (found == sheets_.end() || found->second.users == 0) return;
  // After as many calls of `remove` as of `add`, `get` no longer finds the sheet's frames. removeUnused frees
  // their memory.
  if (--found->second.users == 0) unname(found->second);
}

SpriteFrame* SpriteFrameCache::get(const std::string& name) const {
  auto found = names_.find(name);
  if (found == names_.end()) {
    logLine("No loaded sheet has the picture \"%s\"", name.c_str());
    return nullptr;
  }
  const auto& [sheet, frame] = found->second.back();
  return frame->texture || bringBack(*sheet) ? frame : nullptr;
}

// Keeps a frame inside its texture, since a faulty sheet may place it outside.
static void cutToTexture(SpriteFrame& frame, const Texture& texture) {
  const Size listed = frame.rect.size;
  frame.rect = frame.rect.intersection(
      {0, 0, static_cast<float>(texture.getPixelWidth()), static_cast<float>(texture.getPixelHeight())});
  if (frame.untrimmedWidth == listed.width) frame.untrimmedWidth = frame.rect.size.width;
  if (frame.untrimmedHeight == listed.height) frame.untrimmedHeight = frame.rect.size.height;
}

// Reads the sheet's picture for the first time, or again after dropIdlePictures has dropped it.
bool SpriteFrameCache::bringBack(Sheet& sheet) const {
  Texture* texture = loadTexture(sheet.texturePath);
  if (!texture) return false;
  sheet.texture = texture;
  sheet.used = now_;
  for (const auto& [name, frame] : sheet.frames) {
    frame->texture = texture;
    cutToTexture(*frame, *texture);
    texture->setPixelsPerPoint(frame->pixelsPerPoint);
  }
  grown_ = true;
  return true;
}

bool SpriteFrameCache::isLoaded(const std::string& plist) const {
  auto found = sheets_.find(plist);
  return found != sheets_.end() && found->second.named;
}

bool SpriteFrameCache::Sheet::isHeld() const {
  return std::any_of(frames.begin(), frames.end(),
                     [](const auto& frame) { return frame.second->isShared(); });
}

void SpriteFrameCache::removeUnused() {
  for (auto& [plist, sheet] : sheets_) {
    if (sheet.isHeld()) continue;
    unname(sheet);
    sheet.frames.clear();
    sheet.texture = nullptr;
  }
  std::erase_if(sheets_,
                [](const auto& entry) { return entry.second.frames.empty() && entry.second.users == 0; });
}

// Some screens never remove the sheets that they have added. So when unused pictures take more than kMaxIdle
// bytes, those that have been unused for longest are dropped; `get` reads them again.
void SpriteFrameCache::dropIdlePictures() {
  constexpr unsigned kLookEvery = 600;  // calls of this function
  if (++now_ % kLookEvery != 0 && !grown_) return;
  grown_ = false;
  std::vector<Sheet*> idle;
  size_t bytes = 0;
  for (auto& [plist, sheet] : sheets_) {
    if (!sheet.texture) continue;
    if (sheet.isHeld()) {
      sheet.used = now_;
    } else {
      idle.push_back(&sheet);
      bytes += sheet.texture->getByteCount();
    }
  }
  std::sort(idle.begin(), idle.end(), [](const Sheet* a, const Sheet* b) { return a->used < b->used; });
  for (Sheet* sheet : idle) {
    if (bytes <= kMaxIdle) break;
    bytes -= sheet->texture->getByteCount();
    const Texture* texture = std::exchange(sheet->texture, nullptr);
    for (const auto& [name, frame] : sheet->frames) frame->texture = nullptr;
    TextureCache::instance().removeUnused(texture);
  }
}

void SpriteFrameCache::clear() {
  names_.clear();
  sheets_.clear();
}
