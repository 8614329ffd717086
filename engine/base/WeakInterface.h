// Points to an object through one of its interfaces, without keeping the object alive.
// Reads as null once the object has been destroyed. An object that is no Ref must outlive the pointer.
#pragma once

#include "engine/base/Ref.h"

template <class Interface>
class WeakInterface {
 public:
  WeakInterface() = default;
  WeakInterface(Interface* target) : target_(target) {
    Ref* object = dynamic_cast<Ref*>(target);
    object_ = object;
    counted_ = object != nullptr;
  }
  Interface* get() const { return counted_ && !object_ ? nullptr : target_; }
  Interface* operator->() const { return get(); }
  explicit operator bool() const { return get() != nullptr; }

 private:
  Interface* target_ = nullptr;
  WeakPtr<Ref> object_;
  bool counted_ = false;
};
