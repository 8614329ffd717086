// Reads the lists of pictures in content/pictures (README.md there tells how they are written).
#pragma once

#include <string>
#include <vector>

#include "Picture.h"

struct PictureLine {
  std::string where;  // the file and line that describe the picture, for messages
  std::string name;   // the name of the frame in its sheet, or of the PNG file
  Size size;          // in points
  std::string recipe;
};

// The pictures of one file: the frames of a sheet when the target ends in ".plist", otherwise one picture.
struct PictureGroup {
  std::string target;  // the file's path in the package
  std::vector<PictureLine> lines;

  bool isSheet() const { return target.ends_with(".plist"); }
};

// Returns "download/files/fixedImage/x" for "fixed/x", "download/files/fluidImage/x" for "fluid/x", and any
// other path as it is.
std::string packagePath(const std::string& shortPath);

// Returns the group of the file at this path. Adds an empty one when `groups` has none for the file.
PictureGroup& groupOf(std::vector<PictureGroup>& groups, const std::string& shortPath);

// Makes a line for each picture that the braces in a name stand for: "btn_{a,b}{,_p}.png" gives four. Returns
// false and reports on stderr when the braces in the recipe don't fit those in the name.
bool expandLine(const PictureLine& line, std::vector<PictureLine>& expanded);

bool readPictureLists(const std::filesystem::path& folder, std::vector<PictureGroup>& groups);
