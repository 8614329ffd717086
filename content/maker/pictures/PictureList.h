// The text sources of the pictures: content/pictures/*.txt (see README.md there).
#pragma once

#include <string>
#include <vector>

#include "Picture.h"

struct PictureLine {
  std::string where;  // file and line, for messages
  std::string name;   // the name of the frame or file
  Size size;          // in points
  std::string recipe;
};

// The frames of a sheet when the target ends in ".plist"; otherwise one plain picture.
struct PictureGroup {
  std::string target;  // relative to the package
  std::vector<PictureLine> lines;

  bool isSheet() const { return target.ends_with(".plist"); }
};

// Completes a path in the package: "fixed/..." and "fluid/..." are the folders of replaceable content.
std::string packagePath(const std::string& shortPath);

// Returns the group with a target, and adds it when it is missing.
PictureGroup& groupOf(std::vector<PictureGroup>& groups, const std::string& shortPath);

// Expands braces: "btn_{a,b}{,_p}.png" gives four names. Braces in the recipe follow the first brace of the
// name; $1, $2 ... are the texts chosen in the name. Returns false when the braces do not fit together.
bool expandLine(const PictureLine& line, std::vector<PictureLine>& expanded);

bool readPictureLists(const std::filesystem::path& folder, std::vector<PictureGroup>& groups);
