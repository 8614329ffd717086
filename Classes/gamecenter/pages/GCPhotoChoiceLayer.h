// Asks where a new photo should come from. The page that opened it decides what each button does, and removes
// it; a tap beside it only closes it.
#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GCPhotoChoiceLayer : public Layer {
 public:
  static GCPhotoChoiceLayer* Layer(const ItemCallback& camera, const ItemCallback& album);
  bool Init(const ItemCallback& camera, const ItemCallback& album);
  void Close() { removeFromParent(); }
};
