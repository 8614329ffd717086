#include "data/Photo.h"

#include <algorithm>

#include "engine/graphics/Texture.h"

namespace {

constexpr int kLongestSide = 320;

// Shrinks the middle of the picture: each new pixel is the mean of those it covers.
Image* shrink(const Image& image, int fromWidth, int fromHeight, int width, int height) {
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
  return Image::createFromPixels(width, height, std::move(pixels));
}

}  // namespace

std::string PhotoForUpload(const std::string& picture) {
  const Image* image = Image::create(picture);
  if (!image) return {};
  const int square = std::min(image->width, image->height), side = std::min(kLongestSide, square);
  const Image* photo = shrink(*image, square, square, side, side);
  return photo ? photo->toJpeg() : std::string();
}

Image* openPhoto(const std::string& bytes) {
  Image* image = Image::create(bytes, kMostPhotoSide);
  const int longest = image ? std::max(image->width, image->height) : 0;
  if (longest <= kLongestSide) return image;
  const auto shrunk = [&](int side) { return std::max(1, side * kLongestSide / longest); };
  return shrink(*image, image->width, image->height, shrunk(image->width), shrunk(image->height));
}
