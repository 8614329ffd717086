// Asks whether a new photo comes from the camera or from the album. Only a test opens this panel.
#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GCPhotoChoiceLayer : public Layer {
 public:
  static GCPhotoChoiceLayer* Layer(const ItemCallback& camera, const ItemCallback& album);
  bool Init(const ItemCallback& camera, const ItemCallback& album);
  void Close() { removeFromParent(); }
};
