// A tab of the community or of a player's page.
#pragma once

#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

class GCTabLayer : public Layer {
 public:
  virtual void Active() { setVisible(true); }
  virtual void Deactive() {
    EndQuestion();
    setVisible(false);
  }
  virtual void Clear() {}  // called before the tab shows another player
};
