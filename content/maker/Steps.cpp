#include "Databases.h"
#include "Maker.h"
#include "Packages.h"
#include "pictures/PictureSteps.h"
#include "sounds/SoundSteps.h"

const std::vector<MakerStep>& makerSteps() {
  static const std::vector<MakerStep> steps = {
      {"sounds", {"sounds"}, makeSounds},
      {"number fonts", {}, makeNumberFonts},
      {"pictures", {"pictures"}, makePictures},
      {"databases", {"data"}, makeDatabases},
      {"icons", {"data", "pictures"}, makeIcons},
      {"packages", {"server"}, makePackages},  // last: it packs what the others made
  };
  return steps;
}
