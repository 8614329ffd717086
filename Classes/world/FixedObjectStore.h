// The restaurant's building on the farm.
#pragma once

#include "world/FixedObject.h"

class FixedObjectStore : public FixedObject {
 public:
  bool init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) override;
  ProcessType getProcessType() const override { return kStoreBuilding; }
  void setLevel(int shape);  // `shape`, 1 to 5, chooses the building's animation

 protected:
  std::string getSuperAnimFileName() const override;

 private:
  int shape_ = 0;
};
