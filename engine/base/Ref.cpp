#include "engine/base/Ref.h"

#include <vector>

namespace {
std::vector<Ptr<Ref>>& kept() {
  // Never destroyed: objects that are destroyed at process exit may still call keepForFrame.
  static auto* objects = new std::vector<Ptr<Ref>>;
  return *objects;
}

// Memory from `new` whose object is not constructed yet. With it the constructor of Ref finds out whether the
// object is on the heap, since a Ptr deletes only objects on the heap.
struct Block {
  const char* start;
  size_t size;
};
std::vector<Block>& fresh() {
  static thread_local std::vector<Block> blocks;
  return blocks;
}
}  // namespace

void* Ref::operator new(size_t size) {
  void* memory = ::operator new(size);
  fresh().push_back({static_cast<char*>(memory), size});
  return memory;
}

void Ref::operator delete(void* memory) { ::operator delete(memory); }

Ref::Ref() {
  auto& blocks = fresh();
  const char* self = reinterpret_cast<char*>(this);
  heap_ = !blocks.empty() && self >= blocks.back().start && self < blocks.back().start + blocks.back().size;
  if (heap_) blocks.pop_back();
}

void RefLife::unwatch() {
  if (--watchers == 0) delete this;
}

Ref::~Ref() {
  if (!life_) return;
  life_->object = nullptr;
  life_->unwatch();
}

void Ref::release() {
  if (--count_ != 0 || !heap_ || ending_) return;
  ending_ = true;  // a Ptr made and dropped inside the destructor must not destroy the object again
  if (life_) life_->object = nullptr;
  delete this;
}

RefLife* Ref::life() {
  if (!life_) life_ = new RefLife{ending_ ? nullptr : this, 1};  // the object itself is the first watcher
  return life_;
}

void keepForFrame(Ptr<Ref> object) { kept().push_back(std::move(object)); }

void releaseKept() {
  // Empties kept() before it drops the objects, since their destructors may call keepForFrame.
  std::vector<Ptr<Ref>> objects;
  objects.swap(kept());
}
