#include "engine/graphics/PictureHeader.h"

#include <cmath>

#include "engine/graphics/Bytes.h"

namespace {
PictureHeader readPng(const Bytes& bytes) {
  if (bytes.big(8) != 13 || !bytes.has(12, "IHDR")) return {};
  PictureHeader header{PictureHeader::Png, bytes.big(16), bytes.big(20)};
  constexpr double kPixelsAMetre = 72 / 0.0254;  // the density of a picture with one pixel per point
  for (size_t at = 8; at + 12 <= bytes.size();) {
    if (bytes.has(at + 4, "IEND")) return header;
    if (bytes.has(at + 4, "pHYs") && bytes.byte(at + 16) == 1) {
      double scale = std::round(bytes.big(at + 8) / kPixelsAMetre * 4) / 4;
      if (scale >= 0.25 && scale <= 8) header.pixelsPerPoint = static_cast<float>(scale);
    }
    const size_t length = bytes.big(at);
    if (length > bytes.size() - at - 12) return {};
    at += 12 + length;
  }
  return {};
}

int readTurn(const Bytes& bytes, size_t start) {
  constexpr uint32_t kTurn = 0x112, kEntry = 12;
  const bool big = bytes.has(start, "MM");
  const auto number = [&](size_t at) { return big ? bytes.bigShort(at) : bytes.little(at) & 0xffff; };
  const size_t list = start + (big ? bytes.big(start + 4) : bytes.little(start + 4));
  const uint32_t entries = number(list);
  for (uint32_t i = 0; i < entries; ++i) {
    const size_t at = list + 2 + i * kEntry;
    if (number(at) != kTurn) continue;
    const uint32_t turn = number(at + 8);
    return turn >= 1 && turn <= 8 ? static_cast<int>(turn) : 1;
  }
  return 1;
}

// Refuses a JPEG without an end mark: its missing part would be decoded as grey.
PictureHeader readJpeg(const Bytes& bytes, const std::string& text) {
  PictureHeader header{PictureHeader::Jpeg};
  for (size_t at = 2; at + 4 <= bytes.size() && bytes.byte(at) == 0xff;) {
    const int kind = bytes.byte(at + 1);
    // Decoders skip a mark without a length, and could then find another size than this function does.
    if (kind < 0xc0 || (kind >= 0xd0 && kind <= 0xd9)) return {};
    const bool isFrame = kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc;
    if (isFrame) {
      header.height = bytes.bigShort(at + 5);
      header.width = bytes.bigShort(at + 7);
    }
    if (kind == 0xee && bytes.has(at + 4, "Adobe")) header.isInverted = true;
    if (kind == 0xe1 && bytes.has(at + 4, "Exif")) header.turn = readTurn(bytes, at + 10);
    if (kind == 0xda) return text.find("\xff\xd9", at) == std::string::npos ? PictureHeader() : header;
    at += kind == 0xff ? 1 : 2 + static_cast<size_t>(bytes.bigShort(at + 2));
  }
  return {};
}

}  // namespace

PictureHeader readPictureHeader(const std::string& file) {
  const Bytes bytes(file);
  if (bytes.has(0, "\x89PNG\r\n\x1a\n")) return readPng(bytes);
  if (bytes.has(0, "\xff\xd8\xff")) return readJpeg(bytes, file);
  return {};
}
