// Writes ".sam" animations and the packs that hold many of them.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// All lengths in points, y downwards.
struct SamPlace {
  double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;  // x' = a x + c y + x, y' = b x + d y + y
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
  double pivotX = 0, pivotY = 0;  // the point that a SamPlace moves and turns, from the upper left
};

struct SamAnimation {
  int rate = 30;
  double width = 0, height = 0;
  std::vector<SamImage> images;
  std::vector<std::vector<SamObject>> frames;  // each frame's objects, from back to front
  std::map<int, std::string> sections;         // name by first frame
};

// Returns the bytes of a ".sam" file, or none and a `problem` when the format cannot hold the animation.
std::string writeSam(const SamAnimation& animation, std::string& problem);

// Returns the bytes of an ".rpk" pack. `files` maps names to ".sam" files.
std::string writePack(const std::map<std::string, std::string>& files);
