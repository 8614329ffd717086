#include "Databases.h"
#include "Files.h"
#include "Maker.h"
#include "Packages.h"
#include "motion/MotionSteps.h"
#include "pictures/Picture.h"
#include "pictures/PictureSteps.h"
#include "sounds/SoundSteps.h"

const std::vector<MakerStep>& makerSteps() {
  static const std::vector<MakerStep> steps = {
      {"files", {"files"}, makeFiles},
      {"sounds", {"sounds"}, makeSounds},
      {"number fonts", {}, makeNumberFonts},
      {"pictures", {"pictures", "data"}, makePictures},
      {"regions", {"pictures/regions.tsv", "languages"}, makeRegions},
      {"particles", {"particles"}, makeParticles},
      {"maps", {"maps"}, makeMaps},
      {"animations", {"animations", "data", "pictures/stock"}, makeAnimations},
      {"databases", {"data", "languages", "server/messages.tsv"}, makeDatabases},
      {"packages", {"server"}, makePackages},  // last, since it packs what the steps above make
  };
  return steps;
}

const std::string& makerPrint() {
  static const std::string print =
      std::to_string(std::hash<std::string>()(readFile("/proc/self/exe"))) + "\n";
  return print;
}
