// A tab of the community or of a player's page.
#pragma once

#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

class GCTabLayer : public Layer {
 public:
  virtual void Active() { setVisible(true); }  // subclasses also load the content
  virtual void Deactive() {
    EndQuestion();
    setVisible(false);
  }
  virtual void Clear() {}  // empties the tab before it shows another player
};
