// Reads the size, density and orientation of a PNG or JPEG file without decoding the picture.
#pragma once

#include <cstdint>
#include <string>

struct PictureHeader {
  enum Kind { None, Png, Jpeg };
  Kind kind = None;                // None: neither PNG nor JPEG, or an incomplete file
  uint32_t width = 0, height = 0;  // pixels, before `turn` is applied
  float pixelsPerPoint = 1;
  bool isInverted = false;  // if true, a CMYK value of 0 means full ink
  int turn = 1;             // orientation from the Exif data: 1 upright, 2 to 8 turned or mirrored

  bool fits(uint32_t side) const { return width > 0 && height > 0 && width <= side && height <= side; }
};

// `file`: the contents of the file, not its path.
PictureHeader readPictureHeader(const std::string& file);
