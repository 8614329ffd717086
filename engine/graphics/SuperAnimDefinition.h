// The content of a ".sam" file, ready to be drawn.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

struct SuperAnimImage {
  std::string name;
  Size size;  // points; 0: as large as its sprite frame
};

struct SuperAnimObject {
  int id = 0;
  int image = 0;
  Transform place;  // turns points of the image into points of the animation; y is up in both
  ColorA color;
};

struct SuperAnimSection {
  std::string name;
  int first = 0;
  int last = 0;
};

struct SuperAnimDefinition {
  int frameRate = 0;
  // The box of a SuperAnimNode, in points from the animation's origin. Here y points down, but in
  // `SuperAnimObject::place` it points up.
  Rect box;
  std::vector<SuperAnimImage> images;
  std::vector<std::vector<SuperAnimObject>> pictures;  // each is a list of objects in drawing order
  std::vector<int> frames;                             // for each frame, the index of its picture
  std::vector<SuperAnimSection> sections;              // sorted by first frame
};

// Null when the bytes cannot be read.
std::shared_ptr<const SuperAnimDefinition> parseSuperAnim(const std::string& bytes);
