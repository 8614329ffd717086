#include "engine/base/Ref.h"

#include <vector>

namespace {
std::vector<Ptr<Ref>>& kept() {
  // Never destroyed: objects that die at process exit may still pass through here.
  static auto* objects = new std::vector<Ptr<Ref>>;
  return *objects;
}
}  // namespace

Ref::~Ref() {
  if (!life_) return;
  life_->object = nullptr;
  if (life_->watchers == 0) delete life_;
}

void Ref::release() {
  if (--count_ != 0) return;
  count_ = 1 << 30;  // a Ptr made and dropped inside the destructor must not destroy the object again
  delete this;
}

RefLife* Ref::life() {
  if (!life_) life_ = new RefLife{this, 0};
  return life_;
}

void keepForFrame(Ptr<Ref> object) { kept().push_back(std::move(object)); }

void releaseKept() {
  // Destructors may keep further objects; those wait for the next frame.
  std::vector<Ptr<Ref>> objects;
  objects.swap(kept());
}
