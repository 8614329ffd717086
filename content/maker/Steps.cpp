#include "Maker.h"
#include "pictures/PictureSteps.h"

const std::vector<MakerStep>& makerSteps() {
  static const std::vector<MakerStep> steps = {
      {"number fonts", {}, makeNumberFonts},
      {"pictures", {"pictures"}, makePictures},
  };
  return steps;
}
