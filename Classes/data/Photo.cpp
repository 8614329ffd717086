#include "data/Photo.h"

#include <algorithm>

#include "engine/graphics/Texture.h"

namespace {

// Shrinks the middle `fromWidth` x `fromHeight` pixels of the picture, and returns a JPEG.
std::string shrink(const Pixels& image, int fromWidth, int fromHeight, int width, int height) {
  const int left = (image.width - fromWidth) / 2, top = (image.height - fromHeight) / 2;
  std::vector<uint8_t> pixels(static_cast<size_t>(width) * height * 4);
  for (int y = 0; y < height; ++y) {
    const int y0 = top + y * fromHeight / height, y1 = top + (y + 1) * fromHeight / height;
    for (int x = 0; x < width; ++x) {
      const int x0 = left + x * fromWidth / width, x1 = left + (x + 1) * fromWidth / width;
      unsigned sum[4] = {};
      for (int row = y0; row < y1; ++row) {
        const uint8_t* pixel = &image.pixels[(static_cast<size_t>(row) * image.width + x0) * 4];
        for (int column = x0; column < x1; ++column, pixel += 4) {
          for (int k = 0; k < 4; ++k) sum[k] += pixel[k];
        }
      }
      const unsigned count = static_cast<unsigned>((y1 - y0) * (x1 - x0));
      uint8_t* target = &pixels[(static_cast<size_t>(y) * width + x) * 4];
      for (int k = 0; k < 4; ++k) target[k] = static_cast<uint8_t>(sum[k] / count);
    }
  }
  return Pixels{width, height, 1, std::move(pixels)}.toJpeg();
}

}  // namespace

std::string PhotoForUpload(const std::string& picture) {
  const Pixels image = Pixels::read(picture);
  if (image.isEmpty()) return {};
  const int square = std::min(image.width, image.height), side = std::min(kLongestShrunkSide, square);
  return shrink(image, square, square, side, side);
}

std::string PlainPhoto(const std::string& picture) {
  const Pixels image = Pixels::read(picture, kLongestPhotoSide);
  if (image.isEmpty()) return {};
  const int longest = std::max({kLongestShrunkSide, image.width, image.height});
  const auto shrunk = [&](int side) { return std::max(1, side * kLongestShrunkSide / longest); };
  return shrink(image, image.width, image.height, shrunk(image.width), shrunk(image.height));
}
