// A panel that asks whether a new photo comes from the camera or from the album. The game itself doesn't
// open it. A tap beside the panel closes it; a choice does not.
#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GCPhotoChoiceLayer : public Layer {
 public:
  static GCPhotoChoiceLayer* Layer(const ItemCallback& camera, const ItemCallback& album);
  bool Init(const ItemCallback& camera, const ItemCallback& album);
  void Close() { removeFromParent(); }
};
