// The options window.
#pragma once

#include "ui/BaseLayer.h"

class OptionMenu : public BaseLayer {
 public:
  static OptionMenu* create() { return nullptr; }  // still to be built
  virtual void refresh() {}                        // shows every switch as it stands now
};
