#include "engine/graphics/SuperAnimDefinition.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>

namespace {

constexpr uint32_t kMagic = 0x2E53414D;  // the file begins with "MAS."
constexpr float kTwip = 20;
constexpr float kMaxSide = 16384;
constexpr size_t kMaxObjects = 1 << 20;  // a damaged file may ask for more

enum FrameFlag { Remove = 1, Add = 2, Move = 4, Label = 8 };
enum MoveFlag { LongPlace = 0x08, Matrix = 0x10, Tint = 0x20, Turn = 0x40 };

// Reads little-endian numbers; bytes past the end count as 0.
class Bytes {
 public:
  explicit Bytes(const std::string& data) : data_(data) {}
  bool atEnd() const { return at_ >= data_.size(); }
  uint8_t u8() { return atEnd() ? 0 : static_cast<uint8_t>(data_[at_++]); }
  uint16_t u16() {
    uint16_t low = u8();
    return static_cast<uint16_t>(low | u8() << 8);
  }
  int16_t s16() { return static_cast<int16_t>(u16()); }
  uint32_t u32() {
    uint32_t low = u16();
    return low | static_cast<uint32_t>(u16()) << 16;
  }
  float fraction(float unit) { return static_cast<float>(static_cast<int32_t>(u32())) / unit; }
  float length(bool wide) { return wide ? fraction(kTwip) : static_cast<float>(s16()) / kTwip; }
  std::string text() {
    size_t length = std::min<size_t>(u16(), data_.size() - std::min(at_, data_.size()));
    std::string text = data_.substr(std::min(at_, data_.size()), length);
    at_ += length;
    return text;
  }

 private:
  const std::string& data_;
  size_t at_ = 0;
};

// In the file y points down, in the engine up.
void readMatrix(Bytes& in, float unit, Transform& out) {
  out.a = in.fraction(unit);
  out.b = -in.fraction(unit);
  out.c = -in.fraction(unit);
  out.d = in.fraction(unit);
}

SuperAnimImage readImage(Bytes& in, Transform& place) {
  SuperAnimImage image;
  image.name = in.text();
  image.size.width = in.u16();
  image.size.height = in.u16();
  readMatrix(in, 1310720, place);
  place.tx = in.length(false);
  place.ty = -in.length(false);
  return image;
}

using Stage = std::map<int, SuperAnimObject>;  // by id, which is the drawing order

void readMove(Bytes& in, Stage& stage) {
  int low = in.u8(), high = in.u8();
  SuperAnimObject moved;
  if (high & Matrix) {
    readMatrix(in, 65536, moved.place);
  } else if (high & Turn) {
    float angle = in.s16() / 1000.f;
    moved.place = {std::cos(angle), -std::sin(angle), std::sin(angle), std::cos(angle), 0, 0};
  }
  moved.place.tx = in.length(high & LongPlace);
  moved.place.ty = -in.length(high & LongPlace);
  if (high & Tint) {
    moved.color.r = in.u8();
    moved.color.g = in.u8();
    moved.color.b = in.u8();
    moved.color.a = in.u8();
  }
  auto found = stage.find(low + 256 * (high & 3));
  if (found == stage.end()) return;
  found->second.place = moved.place;
  if (high & Tint) found->second.color = moved.color;
}

bool readObjects(Bytes& in, int flags, size_t imageCount, Stage& stage) {
  if (flags & Remove) {
    for (int n = in.u8(); n > 0; --n) stage.erase(in.u16());
  }
  if (flags & Add) {
    for (int n = in.u8(); n > 0; --n) {
      int low = in.u8(), high = in.u8(), image = in.u8();
      int id = low + 256 * (high & 7);
      if (static_cast<size_t>(image) < imageCount) stage[id] = {id, image, {}, {}};
    }
  }
  if (flags & Move) {
    for (int n = in.u8(); n > 0; --n) readMove(in, stage);
  }
  return flags & (Remove | Add | Move);
}

void closeSections(SuperAnimDefinition& animation) {
  auto& sections = animation.sections;
  std::stable_sort(sections.begin(), sections.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  int last = static_cast<int>(animation.frames.size()) - 1;
  for (size_t i = sections.size(); i-- > 0;) {
    sections[i].last = std::max(last, sections[i].first);
    last = sections[i].first - 1;
  }
}

}  // namespace

std::shared_ptr<const SuperAnimDefinition> parseSuperAnim(const std::string& bytes) {
  Bytes in(bytes);
  if (in.u32() != kMagic || in.u32() != 1) return nullptr;
  auto animation = std::make_shared<SuperAnimDefinition>();
  animation->frameRate = in.u8();
  float box[4];
  for (float& side : box) side = in.fraction(kTwip);
  animation->box = {box[0], box[1], box[2], box[3]};
  if (box[2] < 0 || box[3] < 0 || box[2] > kMaxSide || box[3] > kMaxSide) return nullptr;

  std::vector<Transform> places;  // for each image, its place within the objects that show it
  for (int n = in.s16(); n > 0 && !in.atEnd(); --n) {
    animation->images.push_back(readImage(in, places.emplace_back()));
  }

  Stage stage;
  size_t objects = 0;
  int frameCount = in.s16();
  for (int frame = 0; frame < frameCount; ++frame) {
    int flags = in.u8();
    if (readObjects(in, flags, animation->images.size(), stage) || frame == 0) {
      objects += stage.size();
      if (objects > kMaxObjects) return nullptr;
      auto& picture = animation->pictures.emplace_back();
      for (const auto& [id, object] : stage) {
        if (object.color.a == 0) continue;
        picture.push_back(object);
        picture.back().place = object.place * places[static_cast<size_t>(object.image)];
      }
      picture.shrink_to_fit();
    }
    animation->frames.push_back(static_cast<int>(animation->pictures.size()) - 1);
    if (flags & Label) animation->sections.push_back({in.text(), frame, frame});
  }
  if (animation->frames.empty()) return nullptr;
  closeSections(*animation);
  return animation;
}
