// The body of the factories of game-center layers, whose set-up is called `Init`: an auto-released T, or null
// when its set-up refuses.
#pragma once

#include <utility>

#include "engine/base/Ref.h"

template <class T, class... Args>
T* gcMake(Args&&... args) {
  Ptr<T> object(new T);
  if (!object->Init(std::forward<Args>(args)...)) return nullptr;
  keepForFrame(object);
  return object.get();
}
