// What a PNG or JPEG file says of itself, read before any decoder makes room for the picture. Needs no window
// and no decoder, so the servers look at photos with it too.
#pragma once

#include <cstdint>
#include <string>

struct PictureHeader {
  enum Kind { None, Png, Jpeg };
  Kind kind = None;                // None: something else, or cut off
  uint32_t width = 0, height = 0;  // pixels as they are stored
  float pixelsPerPoint = 1;
  bool isInverted = false;  // print colours of which 0 is the most, as editors store them
  int turn = 1;  // how the camera was held, as photos tell it: 1 upright, 2 to 8 turned or mirrored

  bool fits(uint32_t side) const { return width > 0 && height > 0 && width <= side && height <= side; }
};

PictureHeader readPictureHeader(const std::string& file);

// A stranger's picture with nothing but what is seen. Empty when it is none, has a longer side, or hides what
// would keep a decoder busy for minutes.
std::string plainPicture(const std::string& file, uint32_t longestSide);
