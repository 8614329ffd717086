// Reads the lists of pictures in content/pictures (README.md there tells how they are written).
#pragma once

#include <string>
#include <vector>

#include "Picture.h"

struct PictureLine {
  std::string where;  // file and line
  std::string name;   // the name of the frame or file
  Size size;          // in points
  std::string recipe;
};

// The pictures of one file: the frames of a sheet when the target ends in ".plist", otherwise one picture.
struct PictureGroup {
  std::string target;  // the file's path in the package
  std::vector<PictureLine> lines;

  bool isSheet() const { return target.ends_with(".plist"); }
};

// Returns "download/files/fixedImage/x" for "fixed/x", and the same with "fluid". Keeps other paths.
std::string packagePath(const std::string& shortPath);

// Adds an empty group when there is none for the file.
PictureGroup& groupOf(std::vector<PictureGroup>& groups, const std::string& shortPath);

// Expands braces: a line for "btn_{a,b}{,_p}.png" gives four pictures. Returns false and reports on stderr
// when a brace is wrong.
bool expandLine(const PictureLine& line, std::vector<PictureLine>& expanded);

bool readPictureLists(const std::filesystem::path& folder, std::vector<PictureGroup>& groups);
