// Reads size, density and orientation from the head of a PNG or JPEG file. Needs neither a window nor a
// decoder, so the server checks photos with it too.
#pragma once

#include <cstdint>
#include <string>

struct PictureHeader {
  enum Kind { None, Png, Jpeg };
  Kind kind = None;                // None: another format, or an incomplete file
  uint32_t width = 0, height = 0;  // pixels as they are stored
  float pixelsPerPoint = 1;
  bool isInverted = false;  // print colours in which 0 is full ink
  int turn = 1;             // how the camera was held: 1 upright, 2 to 8 turned or mirrored

  bool fits(uint32_t side) const { return width > 0 && height > 0 && width <= side && height <= side; }
};

PictureHeader readPictureHeader(const std::string& file);
