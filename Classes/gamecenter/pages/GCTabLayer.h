// A tab of the community or of a player's page.
#pragma once

#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

class GCTabLayer : public Layer {
 public:
  virtual void Active() { setVisible(true); }  // most tabs also load their content here
  virtual void Deactive() {
    EndQuestion();
    setVisible(false);
  }
  virtual void Clear() {}  // removes the content, so that the tab can show another player
};
