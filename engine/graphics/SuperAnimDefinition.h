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
  Transform place;  // of its image within the animation, from the upper left corner, y up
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
  std::vector<std::vector<SuperAnimObject>> pictures;  // frames that change nothing share one
  std::vector<int> frames;                             // index into `pictures`
  std::vector<SuperAnimSection> sections;              // by first frame
};

// Null when the bytes are no animation or a damaged one. Never reads beyond them.
std::shared_ptr<const SuperAnimDefinition> parseSuperAnim(const std::string& bytes);
