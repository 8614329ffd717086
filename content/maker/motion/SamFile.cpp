#include "SamFile.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

constexpr size_t kMostAtOnce = 255;

enum FrameFlag { Remove = 1, Add = 2, Move = 4, Label = 8 };
enum MoveFlag { LongPlace = 0x08, Matrix = 0x10, Tint = 0x20 };

class Bytes {  // little-endian
 public:
  std::string data;
  Bytes& u8(int value) {
    data += static_cast<char>(value & 255);
    return *this;
  }
  Bytes& u16(int value) { return u8(value).u8(value >> 8); }
  Bytes& u32(int32_t value) { return u16(value).u16(value >> 16); }
  void text(const std::string& value) {
    u16(static_cast<int>(value.size()));
    data += value;
  }
  void matrix(const SamPlace& place, double unit) {
    for (double part : {place.a, place.b, place.c, place.d})
      u32(static_cast<int32_t>(std::lround(part * unit)));
  }
};

int twips(double points) { return static_cast<int>(std::lround(points * 20)); }

void writeMove(Bytes& out, int id, const SamObject& object, bool tint) {
  const SamPlace& place = object.place;
  int x = twips(place.x), y = twips(place.y);
  bool isLong = std::abs(x) > 32767 || std::abs(y) > 32767;
  bool turned = place.a != 1 || place.b != 0 || place.c != 0 || place.d != 1;
  out.u8(id);
  out.u8(id >> 8 | (isLong ? LongPlace : 0) | (turned ? Matrix : 0) | (tint ? Tint : 0));
  if (turned) out.matrix(place, 65536);
  for (int part : {x, y}) {
    out.u16(part);
    if (isLong) out.u16(part >> 16);
  }
  if (!tint) return;
  for (int part : {object.colour.red, object.colour.green, object.colour.blue, object.colour.alpha})
    out.u8(part);
}

// Writes a frame's changes since the frame before. Returns false when the format cannot hold so many.
bool writeFrame(Bytes& out, const std::vector<SamObject>& before, const std::vector<SamObject>& now,
                const std::string* label) {
  std::vector<int> removed, added, moved;
  for (size_t i = 0; i < std::max(before.size(), now.size()); ++i) {
    int id = static_cast<int>(i);
    bool fresh = i < now.size() && (i >= before.size() || before[i].image != now[i].image);
    if (i < before.size() && (i >= now.size() || fresh)) removed.push_back(id);
    if (fresh) added.push_back(id);
    if (i < now.size() && (fresh || !(before[i] == now[i]))) moved.push_back(id);
  }
  if (std::max({removed.size(), added.size(), moved.size()}) > kMostAtOnce) return false;
  out.u8((removed.empty() ? 0 : Remove) | (added.empty() ? 0 : Add) | (moved.empty() ? 0 : Move) |
         (label ? Label : 0));
  if (!removed.empty()) out.u8(static_cast<int>(removed.size()));
  for (int id : removed) out.u16(id);
  if (!added.empty()) out.u8(static_cast<int>(added.size()));
  for (int id : added) out.u16(id).u8(now[id].image);
  if (!moved.empty()) out.u8(static_cast<int>(moved.size()));
  for (int id : moved) {
    bool fresh = static_cast<size_t>(id) >= before.size() || before[id].image != now[id].image;
    writeMove(out, id, now[id],
              fresh ? now[id].colour != SamColour{} : !(before[id].colour == now[id].colour));
  }
  if (label) out.text(*label);
  return true;
}

}  // namespace

SamPlace SamPlace::operator*(const SamPlace& inner) const {
  return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,     a * inner.c + c * inner.d,
          b * inner.c + d * inner.d, a * inner.x + c * inner.y + x, b * inner.x + d * inner.y + y};
}

std::string writeSam(const SamAnimation& animation, std::string& problem) {
  Bytes out;
  out.data = "MAS.";
  out.u32(1);
  out.u8(animation.rate);
  for (double side : {0.0, 0.0, animation.width, animation.height}) out.u32(twips(side));
  if (animation.images.size() > 256) problem = "more than 256 pictures";
  if (animation.frames.size() > 32767) problem = "more than 32767 frames";
  out.u16(static_cast<int>(animation.images.size()));
  for (const SamImage& image : animation.images) {
    out.text(image.name);
    out.u16(static_cast<int>(std::lround(image.width)));
    out.u16(static_cast<int>(std::lround(image.height)));
    out.matrix({}, 65536 * 20);
    out.u16(twips(-image.pivotX));
    out.u16(twips(-image.pivotY));
  }
  out.u16(static_cast<int>(animation.frames.size()));
  std::vector<SamObject> before;
  for (size_t i = 0; i < animation.frames.size(); ++i) {
    auto section = animation.sections.find(static_cast<int>(i));
    const std::string* label = section == animation.sections.end() ? nullptr : &section->second;
    if (!writeFrame(out, before, animation.frames[i], label)) problem = "more than 255 things change at once";
    before = animation.frames[i];
  }
  return problem.empty() ? out.data : "";
}

std::string writePack(const std::map<std::string, std::string>& files) {
  Bytes names, out;
  for (const auto& [name, data] : files) {
    names.u8(static_cast<int>(name.size()));
    names.data += name;
  }
  size_t at = 4 * files.size() + 9 + names.data.size();
  out.u16(0);
  out.u16(static_cast<int>(files.size()));
  for (const auto& [name, data] : files) {
    out.u32(static_cast<int32_t>(at));
    at += data.size();
  }
  out.u32(static_cast<int32_t>(at));
  out.u8(1);
  out.data += names.data;
  for (const auto& [name, data] : files) out.data += data;
  return out.data;
}
