#include "gamecenter/pages/Photo.h"

#include <algorithm>

#include "engine/graphics/Texture.h"

namespace {

constexpr int kLongestSide = 320;

// Cuts the middle square out and shrinks it: each new pixel is the mean of those it covers.
Image* shrinkSquare(const Image& image, int side) {
  const int square = std::min(image.width, image.height);
  const int left = (image.width - square) / 2, top = (image.height - square) / 2;
  std::vector<uint8_t> pixels(static_cast<size_t>(side) * side * 4);
  for (int y = 0; y < side; ++y) {
    const int y0 = top + y * square / side, y1 = top + (y + 1) * square / side;
    for (int x = 0; x < side; ++x) {
      const int x0 = left + x * square / side, x1 = left + (x + 1) * square / side;
      unsigned sum[4] = {};
      for (int row = y0; row < y1; ++row) {
        const uint8_t* pixel = &image.pixels[(static_cast<size_t>(row) * image.width + x0) * 4];
        for (int column = x0; column < x1; ++column, pixel += 4) {
          for (int k = 0; k < 4; ++k) sum[k] += pixel[k];
        }
      }
      const unsigned count = static_cast<unsigned>((y1 - y0) * (x1 - x0));
      uint8_t* target = &pixels[(static_cast<size_t>(y) * side + x) * 4];
      for (int k = 0; k < 4; ++k) target[k] = static_cast<uint8_t>(sum[k] / count);
    }
  }
  return Image::createFromPixels(side, side, std::move(pixels));
}

}  // namespace

std::string PhotoForUpload(const std::string& picture) {
  const Image* image = Image::create(picture);
  if (!image) return {};
  const Image* photo = shrinkSquare(*image, std::min({kLongestSide, image->width, image->height}));
  return photo ? photo->toJpeg() : std::string();
}
