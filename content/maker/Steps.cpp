#include "Maker.h"
#include "Packages.h"
#include "pictures/PictureSteps.h"

const std::vector<MakerStep>& makerSteps() {
  static const std::vector<MakerStep> steps = {
      {"number fonts", {}, makeNumberFonts},
      {"pictures", {"pictures"}, makePictures},
      {"packages", {"server"}, makePackages},  // last: it packs what the others made
  };
  return steps;
}
