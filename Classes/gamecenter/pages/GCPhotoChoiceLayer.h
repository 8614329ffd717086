// Asks whether a new photo comes from the camera or from the album. The opener removes it after a choice; a
// tap beside it closes it without one.
#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GCPhotoChoiceLayer : public Layer {
 public:
  static GCPhotoChoiceLayer* Layer(const ItemCallback& camera, const ItemCallback& album);
  bool Init(const ItemCallback& camera, const ItemCallback& album);
  void Close() { removeFromParent(); }
};
