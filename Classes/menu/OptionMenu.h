// The options window.
#pragma once

#include "ui/BaseLayer.h"

class OptionMenu : public BaseLayer {
 public:
  virtual void refresh() {}  // shows every switch as it stands now
};
