#include "Maker.h"

const std::vector<MakerStep>& makerSteps() {
  static const std::vector<MakerStep> steps = {};
  return steps;
}
