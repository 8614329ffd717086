#include <SDL.h>
#include <SDL_image.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <memory>

#include "engine/base/Log.h"
#include "engine/graphics/Bytes.h"
#include "engine/graphics/PictureHeader.h"
#include "engine/graphics/Texture.h"
#include "engine/services/Files.h"

namespace {
std::atomic<bool> packedPremultiplied = false;

void multiplyByAlpha(std::vector<uint8_t>& pixels) {
  for (size_t i = 0; i + 3 < pixels.size(); i += 4) {
    int alpha = pixels[i + 3];
    if (alpha == 255) continue;
    for (size_t k = i; k < i + 3; ++k) pixels[k] = static_cast<uint8_t>((pixels[k] * alpha + 127) / 255);
  }
}

// Returns the pixels of the upright picture, with colours multiplied by alpha. `turn` is PictureHeader::turn.
std::vector<uint8_t> upright(const SDL_Surface& stored, int turn) {
  const bool fromRight = turn == 2 || turn == 3 || turn == 7 || turn == 8;
  const bool fromBelow = turn == 3 || turn == 4 || turn == 6 || turn == 7;
  const auto* corner = static_cast<const uint8_t*>(stored.pixels);
  ptrdiff_t across = 4, down = stored.pitch;
  if (fromRight) {
    corner += across * (stored.w - 1);
    across = -across;
  }
  if (fromBelow) {
    corner += down * (stored.h - 1);
    down = -down;
  }
  int width = stored.w, height = stored.h;
  if (turn > 4) {
    std::swap(across, down);
    std::swap(width, height);
  }
  std::vector<uint8_t> pixels, line(static_cast<size_t>(width) * 4);
  pixels.reserve(line.size() * static_cast<size_t>(height));
  for (int y = 0; y < height; ++y) {
    const uint8_t* in = corner + y * down;
    for (size_t x = 0; x < line.size(); x += 4, in += across) std::memcpy(&line[x], in, 4);
    multiplyByAlpha(line);
    pixels.insert(pixels.end(), line.begin(), line.end());
  }
  return pixels;
}

// Turns the print colours cyan, magenta, yellow and black, which the decoder leaves as they are, into RGB.
void mixInks(const SDL_Surface& inks, bool isInverted, SDL_Surface& colours) {
  for (int y = 0; y < inks.h; ++y) {
    const uint8_t* in = static_cast<const uint8_t*>(inks.pixels) + y * inks.pitch;
    uint8_t* out = static_cast<uint8_t*>(colours.pixels) + y * colours.pitch;
    for (int x = 0; x < inks.w; ++x, in += 4, out += 4) {
      const auto light = [&](int ink) { return isInverted ? in[ink] : 255 - in[ink]; };
      for (int k = 0; k < 3; ++k) out[k] = static_cast<uint8_t>(light(k) * light(3) / 255);
      out[3] = 255;
    }
  }
}

Pixels decode(const std::string& bytes, int longestSide) {
  const PictureHeader header = readPictureHeader(bytes);
  if (!header.fits(static_cast<uint32_t>(longestSide))) return {};
  SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  const char* kind = header.kind == PictureHeader::Png ? "PNG" : "JPG";
  std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> raw(IMG_LoadTyped_RW(stream, 1, kind),
                                                           SDL_FreeSurface);
  if (!raw) return {};
  std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_ConvertSurfaceFormat(raw.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!surface) return {};
  if (header.kind == PictureHeader::Jpeg && raw->format->BytesPerPixel == 4)
    mixInks(*raw, header.isInverted, *surface);
  raw.reset();  // frees memory before `upright` copies the picture
  std::vector<uint8_t> pixels = upright(*surface, header.turn);
  const bool onItsSide = header.turn > 4;
  return {onItsSide ? surface->h : surface->w, onItsSide ? surface->w : surface->h, header.pixelsPerPoint,
          std::move(pixels)};
}

class Unpacker {
 public:
  Unpacker(const std::string& text, size_t start) {
    stream_.next_in = const_cast<Bytef*>(reinterpret_cast<const Bytef*>(text.data() + start));
    stream_.avail_in = static_cast<uInt>(text.size() - start);
    good_ = inflateInit(&stream_) == Z_OK;
  }
  ~Unpacker() { inflateEnd(&stream_); }

  bool read(void* out, size_t count) {
    stream_.next_out = static_cast<Bytef*>(out);
    stream_.avail_out = static_cast<uInt>(count);
    while (good_ && !ended_ && stream_.avail_out > 0) step();
    return good_ && stream_.avail_out == 0;
  }
  // Reads the rest of the stream and returns whether it is undamaged.
  bool finish() {
    std::array<Bytef, 4096> rest;
    while (good_ && !ended_) {
      stream_.next_out = rest.data();
      stream_.avail_out = static_cast<uInt>(rest.size());
      step();
    }
    return good_;
  }

 private:
  void step() {
    int result = inflate(&stream_, Z_NO_FLUSH);
    ended_ = result == Z_STREAM_END;
    good_ = ended_ || result == Z_OK;
  }
  z_stream stream_{};
  bool good_ = false, ended_ = false;
};

struct PvrHeader {
  uint32_t width = 0, height = 0;
  uint32_t notes = 0;  // how many bytes of metadata lie between the header and the pixels
  bool eightBits = false, fourBits = false, premultiplied = false;
};

constexpr size_t kPvrHeader = 52;

// Reads the header of a PVR picture, in version 3 or 2 of that format.
PvrHeader readPvrHeader(const Bytes& bytes) {
  if (bytes.little(0) == 0x03525650) {
    return {bytes.little(28),
            bytes.little(24),
            bytes.little(48),
            bytes.has(8, "rgba\x08\x08\x08\x08"),
            bytes.has(8, "rgba\x04\x04\x04\x04"),
            (bytes.little(4) & 2) != 0};
  }
  if (bytes.little(0) != kPvrHeader || !bytes.has(44, "PVR!")) return {};
  return {bytes.little(8), bytes.little(4), 0, bytes.byte(16) == 0x12, bytes.byte(16) == 0x10, false};
}

// Widens each pixel from two bytes (first blue and alpha, then red and green) to four.
std::vector<uint8_t> spread(const std::vector<uint8_t>& packed) {
  std::vector<uint8_t> pixels(packed.size() * 2);
  for (size_t i = 0; i < packed.size(); i += 2) {
    const int channels[] = {packed[i + 1] >> 4, packed[i + 1] & 15, packed[i] >> 4, packed[i] & 15};
    for (size_t k = 0; k < 4; ++k) pixels[i * 2 + k] = static_cast<uint8_t>(channels[k] * 17);
  }
  return pixels;
}

Pixels unpack(const std::string& text, int longestSide) {
  constexpr size_t kPackedStart = 16;
  if (Bytes(text).bigShort(4) != 0) return {};  // packed in another way than zlib
  Unpacker unpacker(text, kPackedStart);
  std::string start(kPvrHeader, '\0');
  if (!unpacker.read(start.data(), start.size())) return {};
  PvrHeader header = readPvrHeader(Bytes(start));
  const bool fits = PictureHeader{{}, header.width, header.height}.fits(static_cast<uint32_t>(longestSide));
  if (!(header.eightBits || header.fourBits) || !fits) return {};
  size_t size = static_cast<size_t>(header.width) * header.height * (header.eightBits ? 4 : 2);
  // Zlib packs at most about a thousand to one, so a header that promises more is damaged.
  if ((size + header.notes) / 1100 > text.size()) return {};
  std::string notes(header.notes, '\0');
  if (!unpacker.read(notes.data(), notes.size())) return {};
  // Converts the picture in small pieces, so that it is never in memory twice.
  std::vector<uint8_t> pixels, piece(1 << 16);
  pixels.reserve(static_cast<size_t>(header.width) * header.height * 4);
  for (size_t left = size; left > 0; left -= piece.size()) {
    piece.resize(std::min(left, piece.size()));
    if (!unpacker.read(piece.data(), piece.size())) return {};
    std::vector<uint8_t> colours = header.fourBits ? spread(piece) : std::vector<uint8_t>();
    std::vector<uint8_t>& ready = header.fourBits ? colours : piece;
    if (!header.premultiplied && !packedPremultiplied) multiplyByAlpha(ready);
    pixels.insert(pixels.end(), ready.begin(), ready.end());
  }
  if (!unpacker.finish()) return {};
  return {static_cast<int>(header.width), static_cast<int>(header.height), 1, std::move(pixels)};
}
}  // namespace

Pixels Pixels::read(const std::string& bytes, int longestSide) {
  if (bytes.size() < 24 || bytes.size() > (1u << 30)) return {};
  return bytes.starts_with("CCZ!") ? unpack(bytes, longestSide) : decode(bytes, longestSide);
}

bool Image::init(Pixels&& decoded) {
  Pixels::operator=(std::move(decoded));
  return !isEmpty();
}

Image* Image::create(const std::string& bytes, int longestSide) {
  Image* image = make<Image>(read(bytes, longestSide));
  if (!image) logLine("A picture of %zu bytes cannot be read", bytes.size());
  return image;
}

Image* Image::createFromFile(const std::string& path) {
  std::string bytes;
  if (!Files::instance().read(path, bytes)) return nullptr;
  Image* image = make<Image>(read(bytes));
  if (!image) logLine("The picture \"%s\" cannot be read", path.c_str());
  return image;
}

Image* Image::createFromPixels(int width, int height, std::vector<uint8_t> premultiplied) {
  size_t needed = width > 0 && height > 0 ? static_cast<size_t>(width) * static_cast<size_t>(height) * 4 : 0;
  if (needed == 0 || premultiplied.size() != needed) return nullptr;
  return make<Image>(Pixels{width, height, 1, std::move(premultiplied)});
}

std::string Pixels::toJpeg() const {
  constexpr int kQuality = 90;
  std::vector<uint8_t> opaque = pixels;
  for (size_t i = 0; i + 3 < opaque.size(); i += 4) {
    const int white = 255 - opaque[i + 3];
    for (size_t k = i; k < i + 3; ++k) opaque[k] = static_cast<uint8_t>(std::min(255, opaque[k] + white));
    opaque[i + 3] = 255;
  }
  std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(opaque.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  std::string bytes(opaque.size() + 4096, '\0');
  SDL_RWops* stream = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  const bool saved = surface && stream && IMG_SaveJPG_RW(surface.get(), stream, 0, kQuality) == 0;
  bytes.resize(saved ? static_cast<size_t>(SDL_RWtell(stream)) : 0);
  if (stream) SDL_RWclose(stream);
  return bytes;
}

void Image::setPackedPremultiplied(bool premultiplied) { packedPremultiplied = premultiplied; }
