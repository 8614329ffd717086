// Reads the written animations in content/animations (README.md there tells how they are written).
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "SamFile.h"
#include "TextFile.h"
#include "pictures/PictureList.h"

struct Pose {
  double x = 0, y = 0, scaleX = 1, scaleY = 1, turn = 0, alpha = 1;
  double slant = 0;  // how much lower the picture's right side is than its left side, as a share of its width
  double red = 1, green = 1, blue = 1;
};

enum class Ease { Smooth, Linear, In, Out, Back, Bounce, Step };

struct PoseKey {
  int frame = 0;
  Pose pose;
  Ease ease = Ease::Smooth;  // how the thing moves from the key before to this one
};

// How one thing moves during a section.
struct StageTrack {
  std::string name, picture;
  int parent = -1;  // index of the track that this one moves with; -1: none
  int every = 0;    // frames after which the keys are repeated; 0: never
  int ahead = 0;    // the section begins at this frame of the repeated keys
  std::vector<PoseKey> keys;
};

struct StageSection {
  std::string name;
  int length = 0;
  std::vector<StageTrack> tracks;
};

struct StagePicture {
  PictureLine line;
  double pivotX = 0.5, pivotY = 0.5;
};

struct WrittenAnimation {
  std::string where;
  std::string name;  // the ".sam" file's path without ".sam"; in a pack only the name, such as "bike"
  std::string sheet;
  std::string pack;  // path of the pack that gets the ".sam"; empty: the ".sam" is a file of its own
  Size size;
  double originX = 0.5, originY = 0.5;  // where "at=0,0" is, as a share of the size
  int rate = 30;
  std::map<std::string, StagePicture> pictures;
  std::vector<StageSection> sections;
};

// The texts that replace "$name" in a written animation, by name.
using Cells = std::map<std::string, std::string>;
// Finds the records for a line "for TABLE column=value". Each record gives one copy of the animation
// below that line.
using FindCells = std::function<bool(const std::string& table, const std::string& column,
                                     const std::string& values, std::vector<Cells>& found)>;

bool readAnimations(const std::filesystem::path& folder, const FindCells& find,
                    std::vector<WrittenAnimation>& animations);

// Computes every frame. Sets `problem` when the animation has no section.
SamAnimation playAnimation(const WrittenAnimation& written, std::string& problem);
