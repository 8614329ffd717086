// The content of a ".sam" file, ready to be drawn. All nodes of one animation share it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

struct SuperAnimImage {
  std::string name;
  Size size;  // points; 0: the picture's own
};

struct SuperAnimObject {
  int id = 0;  // the order of drawing
  int image = 0;
  Transform place;  // the image's place in the animation, from the upper left corner, y up
  ColorA color;
};

struct SuperAnimSection {
  std::string name;
  int first = 0;
  int last = 0;
};

struct SuperAnimDefinition {
  int frameRate = 0;
  Rect box;  // origin from the upper left, y down
  std::vector<SuperAnimImage> images;
  std::vector<std::vector<SuperAnimObject>> pictures;  // frames without a change share a picture
  std::vector<int> frames;                             // index into `pictures`
  std::vector<SuperAnimSection> sections;              // sorted by first frame
};

// Null for a damaged animation or another format.
std::shared_ptr<const SuperAnimDefinition> parseSuperAnim(const std::string& bytes);
