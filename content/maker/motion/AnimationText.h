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
  double slant = 0;  // how much lower the right side lies, for what hangs on a wall
  double red = 1, green = 1, blue = 1;
};

enum class Ease { Smooth, Linear, In, Out, Back, Bounce, Step };

struct PoseKey {
  int frame = 0;
  Pose pose;
  Ease ease = Ease::Smooth;  // on the way to this key
};

// One thing on the stage during a section.
struct StageTrack {
  std::string name, picture;
  int parent = -1;  // index of the thing it moves with
  int every = 0;    // after so many frames it begins anew; 0: never
  int ahead = 0;    // how far it has come when the section begins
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
  std::string name;   // of the ".sam"; with a folder when it stands loose in the package
  std::string sheet;  // of its pictures
  std::string pack;   // empty: a file of its own
  Size size;
  double originX = 0.5, originY = 0.5;  // what "at=0,0" means, in parts of the size
  int rate = 30;
  std::map<std::string, StagePicture> pictures;
  std::vector<StageSection> sections;
};

// What "$name" stands for in one copy of a written animation.
using Cells = std::map<std::string, std::string>;
// All copies that "for TABLE column=value" asks for.
using FindCells = std::function<bool(const std::string& table, const std::string& column,
                                     const std::string& values, std::vector<Cells>& found)>;

bool readAnimations(const std::filesystem::path& folder, const FindCells& find,
                    std::vector<WrittenAnimation>& animations);

// Plays it into frames; `problem` tells what is missing.
SamAnimation playAnimation(const WrittenAnimation& written, std::string& problem);
