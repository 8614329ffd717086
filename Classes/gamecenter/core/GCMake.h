// Creates a game-center node and calls its `Init`. Returns null when `Init` fails.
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
