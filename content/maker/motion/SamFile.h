// Writes ".sam" animations and the packs that hold many of them.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// Moves a point (px, py) to (a * px + c * py + x, b * px + d * py + y). All lengths in this header are in
// points, and y runs downwards.
struct SamPlace {
  double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
  bool operator==(const SamPlace&) const = default;
  SamPlace operator*(const SamPlace& inner) const;
};

struct SamColour {
  int red = 255, green = 255, blue = 255, alpha = 255;
  bool operator==(const SamColour&) const = default;
};

struct SamObject {
  int image = 0;
  SamPlace place;
  SamColour colour;
  bool operator==(const SamObject&) const = default;
};

struct SamImage {
  std::string name;
  double width = 0, height = 0;
  // The point of the image that a SamPlace puts at (x, y), measured from the image's upper left corner.
  double pivotX = 0, pivotY = 0;
};

struct SamAnimation {
  int rate = 30;
  double width = 0, height = 0;
  std::vector<SamImage> images;
  std::vector<std::vector<SamObject>> frames;  // each frame's objects, from back to front
  std::map<int, std::string> sections;         // names of the sections, by first frame
};

// Returns the bytes of a ".sam" file, or none and a `problem` when the format cannot hold the animation.
std::string writeSam(const SamAnimation& animation, std::string& problem);

// Returns the bytes of an ".rpk" pack. `files` has the bytes of the ".sam" files, by name.
std::string writePack(const std::map<std::string, std::string>& files);
