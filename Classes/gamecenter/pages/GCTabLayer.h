// A tab of the game-center page.
#pragma once

#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

class GCTabLayer : public Layer {
 public:
  virtual void Active() { setVisible(true); }  // loads what it shows when that is missing
  virtual void Deactive() {
    EndQuestion();
    setVisible(false);
  }
  virtual void Clear() {}  // another player's page: what it shows goes
};
