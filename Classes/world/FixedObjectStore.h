// The restaurant's building on the farm.
#pragma once

#include "world/FixedObject.h"

class FixedObjectStore : public FixedObject {
 public:
  void setLevel(int shape);  // 1 to 5: the larger the restaurant, the larger its building
};
