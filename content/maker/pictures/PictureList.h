// Reads the lists of pictures in content/pictures (README.md there tells how they are written).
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

// The pictures of one file: the frames of a sheet when the target ends in ".plist", otherwise one picture.
struct PictureGroup {
  std::string target;  // the file's path in the package
  std::vector<PictureLine> lines;

  bool isSheet() const { return target.ends_with(".plist"); }
};

// Returns "download/files/fixedImage/x" for "fixed/x", and "download/files/fluidImage/x" for "fluid/x". Other
// paths stay as they are.
std::string packagePath(const std::string& shortPath);

// Returns the group for the file `shortPath`. Adds an empty group when there is none.
PictureGroup& groupOf(std::vector<PictureGroup>& groups, const std::string& shortPath);

// Expands braces: the name "btn_{a,b}{,_p}.png" gives four pictures. In the recipe, "{red,blue}" is red for a
// and blue for b; "{2:red,blue}" depends on the name's second brace; $1 and $2 are the texts chosen in the
// name. Returns false when a brace in the recipe has no matching choice.
bool expandLine(const PictureLine& line, std::vector<PictureLine>& expanded);

bool readPictureLists(const std::filesystem::path& folder, std::vector<PictureGroup>& groups);
