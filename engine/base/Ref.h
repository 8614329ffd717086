// Counted objects and the pointers that count them. Main thread only.
#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

class Ref;

// Tells all WeakPtrs to an object whether the object still exists.
struct RefLife {
  Ref* object;
  int watchers;
  void unwatch();
};

// Base of all counted objects, such as nodes, textures and actions. The last Ptr to an object on the heap
// destroys the object. So a constructor must not make a Ptr to its own object; `init` may.
class Ref {
 public:
  Ref(const Ref&) = delete;
  Ref& operator=(const Ref&) = delete;
  virtual ~Ref();
  bool isShared() const { return count_ > 1; }

  static void* operator new(size_t size);
  static void operator delete(void* memory);

 protected:
  Ref();

 private:
  template <class T>
  friend class Ptr;
  template <class T>
  friend class WeakPtr;
  void retain() { ++count_; }
  void release();
  RefLife* life();

  int count_ = 0;
  bool heap_;
  bool ending_ = false;
  RefLife* life_ = nullptr;
};

// Holds a counted object, or nothing.
template <class T>
class Ptr {
 public:
  Ptr() = default;
  Ptr(std::nullptr_t) {}
  Ptr(T* object) : object_(object) {
    if (object_) object_->retain();
  }
  Ptr(const Ptr& other) : Ptr(other.object_) {}
  Ptr(Ptr&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ptr(const Ptr<U>& other) : Ptr(static_cast<T*>(other.get())) {}
  ~Ptr() { drop(std::exchange(object_, nullptr)); }

  Ptr& operator=(Ptr other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  T* get() const { return object_; }
  T* operator->() const { return object_; }
  T& operator*() const { return *object_; }
  operator T*() const { return object_; }

 private:
  static void drop(T* object) {
    if (object) object->release();
  }
  T* object_ = nullptr;
};

// Points to a counted object without keeping it alive; reads as null once the object has been destroyed.
template <class T>
class WeakPtr {
 public:
  WeakPtr() = default;
  WeakPtr(std::nullptr_t) {}
  WeakPtr(T* object) : object_(object), life_(object ? object->life() : nullptr) { watch(); }
  WeakPtr(const Ptr<T>& object) : WeakPtr(object.get()) {}
  WeakPtr(const WeakPtr& other) : object_(other.object_), life_(other.life_) { watch(); }
  ~WeakPtr() {
    if (life_) life_->unwatch();
  }
  WeakPtr& operator=(WeakPtr other) noexcept {
    std::swap(object_, other.object_);
    std::swap(life_, other.life_);
    return *this;
  }

  T* get() const { return life_ && life_->object ? object_ : nullptr; }
  T* operator->() const { return get(); }
  explicit operator bool() const { return get() != nullptr; }

 private:
  void watch() {
    if (life_) ++life_->watchers;
  }
  T* object_ = nullptr;
  RefLife* life_ = nullptr;
};

// Keeps an object at least to the end of the frame, so that a factory can hand out a plain pointer.
void keepForFrame(Ptr<Ref> object);
void releaseKept();  // drops what keepForFrame has kept; called at the end of each frame

// Makes a T, calls its `init` with the arguments, and keeps it for the frame; null when `init` returns false.
template <class T, class... Args>
T* make(Args&&... args) {
  Ptr<T> object(new T());
  if (!object->init(std::forward<Args>(args)...)) return nullptr;
  keepForFrame(object);
  return object.get();
}
