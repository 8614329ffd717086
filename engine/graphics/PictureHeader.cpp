#include "engine/graphics/PictureHeader.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/graphics/Bytes.h"

namespace {
// What a decoder would read otherwise is refused: the size of strangers' pictures is known from here.
PictureHeader readPng(const Bytes& bytes) {
  if (bytes.big(8) != 13 || !bytes.has(12, "IHDR")) return {};
  PictureHeader header{PictureHeader::Png, bytes.big(16), bytes.big(20)};
  constexpr double kPixelsAMetre = 72 / 0.0254;  // one pixel a point
  for (size_t at = 8; at + 12 <= bytes.size();) {
    if (bytes.has(at + 4, "IEND")) return header;
    if (at > 8 && bytes.has(at + 4, "IHDR")) return {};
    if (bytes.has(at + 4, "pHYs") && bytes.byte(at + 16) == 1) {
      double scale = std::round(bytes.big(at + 8) / kPixelsAMetre * 4) / 4;
      if (scale >= 0.25 && scale <= 8) header.pixelsPerPoint = static_cast<float>(scale);
    }
    const size_t length = bytes.big(at);
    if (length > bytes.size() - at - 12) return {};  // cut off
    at += 12 + length;
  }
  return {};
}

// The notes of a camera, a list of numbered entries; upright when they do not say.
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

// A cut JPEG would decode to grey, so its end mark must be there.
PictureHeader readJpeg(const Bytes& bytes, const std::string& text) {
  PictureHeader header{PictureHeader::Jpeg};
  for (size_t at = 2; at + 4 <= bytes.size() && bytes.byte(at) == 0xff;) {
    const int kind = bytes.byte(at + 1);
    const bool isFrame = kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc;
    const bool isBare = kind <= 0x01 || (kind >= 0xd0 && kind <= 0xd9);  // without a length
    if (isBare || (isFrame && header.width > 0)) return {};
    if (isFrame) header.height = bytes.bigShort(at + 5), header.width = bytes.bigShort(at + 7);
    if (kind == 0xee && bytes.has(at + 4, "Adobe")) header.isInverted = true;
    if (kind == 0xe1 && bytes.has(at + 4, "Exif")) header.turn = readTurn(bytes, at + 10);
    if (kind == 0xda) return text.find("\xff\xd9", at) == std::string::npos ? PictureHeader() : header;
    at += kind == 0xff ? 1 : 2 + static_cast<size_t>(bytes.bigShort(at + 2));
  }
  return {};
}

// Cameras and editors make a dozen passes.
std::string plainJpeg(const std::string& file) {
  constexpr int kMostPasses = 30;
  int passes = 0;
  for (size_t at = 0; (at = file.find("\xff\xda", at)) != std::string::npos; ++at) {
    if (++passes > kMostPasses) return {};
  }
  return file;
}

// Runs over a stream that comes in pieces.
class Measure {
 public:
  explicit Measure(size_t most) : most_(most) { inflateInit(&stream_); }
  ~Measure() { inflateEnd(&stream_); }
  // False when all so far unpacks to more than the most.
  bool add(const char* bytes, size_t size) {
    stream_.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes));
    stream_.avail_in = static_cast<uInt>(size);
    int state = Z_OK;
    while (state == Z_OK && stream_.total_out <= most_) {
      stream_.next_out = rest_.data();
      stream_.avail_out = static_cast<uInt>(rest_.size());
      state = inflate(&stream_, Z_NO_FLUSH);
    }
    return stream_.total_out <= most_;
  }

 private:
  z_stream stream_{};
  const size_t most_;
  std::array<Bytef, 16384> rest_;
};

// Besides the pixels a PNG may hold texts and colour tables, and more pixels than it has room for.
std::string plainPng(const std::string& file, const PictureHeader& header) {
  constexpr const char* kNeeded[] = {"IHDR", "PLTE", "tRNS", "pHYs", "IDAT", "IEND"};
  constexpr size_t kLargestPixel = 8;
  const Bytes bytes(file);
  Measure pixels((size_t{header.width} + 1) * kLargestPixel * header.height);
  std::string plain = file.substr(0, 8);
  for (size_t at = 8, size = 0; at < file.size(); at += size) {
    size = 12 + static_cast<size_t>(bytes.big(at));
    const auto is = [&](const char* name) { return bytes.has(at + 4, name); };
    if (is("IDAT") && !pixels.add(file.data() + at + 8, size - 12)) return {};
    if (std::ranges::any_of(kNeeded, is)) plain.append(file, at, size);
    if (is("IEND")) break;
  }
  return plain;
}
}  // namespace

PictureHeader readPictureHeader(const std::string& file) {
  const Bytes bytes(file);
  if (bytes.has(0, "\x89PNG\r\n\x1a\n")) return readPng(bytes);
  if (bytes.has(0, "\xff\xd8\xff")) return readJpeg(bytes, file);
  return {};
}

std::string plainPicture(const std::string& file, uint32_t longestSide) {
  const PictureHeader header = readPictureHeader(file);
  if (header.kind == PictureHeader::None || !header.fits(longestSide)) return {};
  return header.kind == PictureHeader::Png ? plainPng(file, header) : plainJpeg(file);
}
