// Stands in for the virtual machine of a phone: the game gets an ordinary JNIEnv, whose classes are tables of
// C++ functions. The signature of a method comes from the function's types:
//   machine.add("gamecenter/jni/DeviceInfoJNI", "isLocalPush", [](int id) { return id == 1; });   // (I)Z
#pragma once

#include <jni.h>

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

struct ByteArray {
  std::string value;
};
using Texts = std::vector<std::string>;

class Machine {
 public:
  // Finds a function that the game exports; null when there is none.
  using Finder = std::function<void*(const std::string& name)>;

  explicit Machine(Finder finder);
  ~Machine();
  Machine(const Machine&) = delete;
  Machine& operator=(const Machine&) = delete;

  JavaVM* machine() { return &vm_; }
  JNIEnv* environment() { return &env_; }

  template <class F>
  void add(const std::string& classPath, const std::string& name, F function) {
    addTyped(classPath, name, std::function(std::move(function)));
  }

  // Calls a function that the game exports for a class. False when the game has no such function.
  template <class... Args>
  bool call(const std::string& classPath, const std::string& method, const Args&... args) {
    using Native = void (*)(JNIEnv*, jclass, decltype(toNative(args))...);
    auto native = reinterpret_cast<Native>(find(classPath, method));
    if (!native) return false;
    std::tuple values{toNative(args)...};
    std::apply([&](auto... value) { native(&env_, findClass(classPath), value...); }, values);
    std::apply([&](auto... value) { (release(value), ...); }, values);
    return true;
  }

  std::vector<std::string> methods() const;  // each as "CLASS METHOD SIGNATURE"
  // From now on, methods of this name only throw an exception. An empty name lets all methods work again.
  void setThrowing(const std::string& method) { throwing_ = method; }
  int getReferenceCount() const { return references_; }

 private:
  struct Object;  // what a jobject points to: a text, bytes, an array or a class
  struct Method {
    std::string name, signature;
    std::function<jvalue(const jvalue*)> call;
  };
  struct Environment : JNIEnv {
    Machine* machine = nullptr;
  };
  struct VirtualMachine : JavaVM {
    Machine* machine = nullptr;
  };
  struct Functions;

  template <class R, class... Args>
  void addTyped(const std::string& classPath, const std::string& name, std::function<R(Args...)> function) {
    std::string signature =
        "(" + (std::string() + ... + typeName<std::decay_t<Args>>()) + ")" + typeName<R>();
    auto call = [this, function](const jvalue* values) {
      return invoke<R, Args...>(function, values, std::index_sequence_for<Args...>());
    };
    addMethod(classPath, {name, signature, call});
  }

  template <class R, class... Args, size_t... I>
  jvalue invoke(const std::function<R(Args...)>& function, const jvalue* values, std::index_sequence<I...>) {
    jvalue result;
    result.j = 0;
    if constexpr (std::is_void_v<R>) {
      function(fromNative<std::decay_t<Args>>(values[I])...);
    } else {
      store(result, toNative(function(fromNative<std::decay_t<Args>>(values[I])...)));
    }
    return result;
  }

  template <class T>
  static std::string typeName() {
    if constexpr (std::is_void_v<T>) return "V";
    if constexpr (std::is_same_v<T, bool>) return "Z";
    if constexpr (std::is_same_v<T, int>) return "I";
    if constexpr (std::is_same_v<T, int64_t>) return "J";
    if constexpr (std::is_same_v<T, std::string>) return "Ljava/lang/String;";
    if constexpr (std::is_same_v<T, ByteArray>) return "[B";
    if constexpr (std::is_same_v<T, Texts>) return "[Ljava/lang/String;";
  }

  template <class T>
  static T fromNative(const jvalue& value) {
    if constexpr (std::is_same_v<T, bool>) return value.z == JNI_TRUE;
    if constexpr (std::is_same_v<T, int>) return value.i;
    if constexpr (std::is_same_v<T, int64_t>) return value.j;
    if constexpr (std::is_same_v<T, std::string>) return textOf(value.l);
  }

  jboolean toNative(bool value) { return value ? JNI_TRUE : JNI_FALSE; }
  jint toNative(int value) { return value; }
  jlong toNative(int64_t value) { return value; }
  jstring toNative(const std::string& value) { return static_cast<jstring>(make(value, {})); }
  jbyteArray toNative(const ByteArray& value) { return static_cast<jbyteArray>(make(value.value, {})); }
  jobjectArray toNative(const Texts& value) { return static_cast<jobjectArray>(make({}, value)); }

  static void store(jvalue& result, jboolean value) { result.z = value; }
  static void store(jvalue& result, jint value) { result.i = value; }
  static void store(jvalue& result, jlong value) { result.j = value; }
  static void store(jvalue& result, jobject value) { result.l = value; }

  void release(jobject object);
  template <class T>
  void release(T) {}
  void release(jstring text) { release(static_cast<jobject>(text)); }
  void release(jbyteArray bytes) { release(static_cast<jobject>(bytes)); }

  jobject make(const std::string& value, const Texts& elements);
  static std::string textOf(jobject text);
  void addMethod(const std::string& classPath, Method method);
  void* find(const std::string& classPath, const std::string& method);
  jclass findClass(const std::string& classPath);

  Finder finder_;
  std::map<std::string, std::unique_ptr<Object>> classes_;
  Environment env_;
  VirtualMachine vm_;
  int references_ = 0;
  std::string throwing_;
  bool pending_ = false;  // an exception has been thrown and not yet cleared
};
