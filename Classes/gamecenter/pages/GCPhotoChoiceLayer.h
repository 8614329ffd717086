// Asks whether a new photo comes from the camera or from the album. The opener removes the panel
// after a choice; a tap beside the panel closes it without a choice.
#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GCPhotoChoiceLayer : public Layer {
 public:
  static GCPhotoChoiceLayer* Layer(const ItemCallback& camera, const ItemCallback& album);
  bool Init(const ItemCallback& camera, const ItemCallback& album);
  void Close() { removeFromParent(); }
};
