#include "host/platform/Machine.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"

struct Machine::Object : _jobject {
  std::string value;
  std::vector<jobject> elements;
  std::vector<std::unique_ptr<Method>> methods;
  bool isClass = false;
  int references = 1;
};

namespace {

const std::thread::id mainThread = std::this_thread::get_id();

[[noreturn]] void unsupported() {
  fputs("The platform layer has no such function of the native interface\n", stderr);
  abort();
}

template <class Table>
Table emptyTable() {
  void* entries[sizeof(Table) / sizeof(void*)];
  std::fill(std::begin(entries), std::end(entries), reinterpret_cast<void*>(&unsupported));
  Table table;
  static_assert(sizeof entries == sizeof table);
  std::memcpy(&table, entries, sizeof table);
  return table;
}

}  // namespace

// The functions of the native interface that the game uses.
struct Machine::Functions {
  static Machine* of(JNIEnv* env) { return static_cast<Environment*>(env)->machine; }
  static Object* object(jobject object) { return static_cast<Object*>(object); }
  static void expectNoException(JNIEnv* env) {
    if (!of(env)->pending_) return;
    fputs("The platform layer is called while an exception is pending\n", stderr);
    abort();
  }
  static jvalue call(JNIEnv* env, jmethodID id, const jvalue* values) {
    expectNoException(env);
    const Method& method = *reinterpret_cast<Method*>(id);
    of(env)->pending_ = method.name == of(env)->throwing_;
    return of(env)->pending_ ? jvalue{} : method.call(values);
  }

  static jclass findClass(JNIEnv* env, const char* name) {
    expectNoException(env);
    jclass found = of(env)->findClass(name);
    of(env)->pending_ = !found;
    return found;
  }
  static jmethodID getMethod(JNIEnv* env, jclass type, const char* name, const char* signature) {
    expectNoException(env);
    for (auto& method : object(type)->methods) {
      if (method->name == name && method->signature == signature) {
        return reinterpret_cast<jmethodID>(method.get());
      }
    }
    of(env)->pending_ = true;
    return nullptr;
  }

  static void callVoidA(JNIEnv* env, jclass, jmethodID method, const jvalue* values) {
    call(env, method, values);
  }
  // `kMember`: the member of jvalue for the result's type.
  template <auto kMember>
  static auto callA(JNIEnv* env, jclass, jmethodID method, const jvalue* values) {
    return call(env, method, values).*kMember;
  }

  static void release(JNIEnv* env, jobject object) { of(env)->release(object); }
  static jstring newText(JNIEnv* env, const jchar* units, jsize length) {
    const std::u16string text(reinterpret_cast<const char16_t*>(units), static_cast<size_t>(length));
    return of(env)->toNative(Utf8::fromUtf16(text));
  }
  static jsize textLength(JNIEnv*, jstring text) {
    return static_cast<jsize>(Utf8::toUtf16(object(text)->value).size());
  }
  static void readText(JNIEnv*, jstring text, jsize start, jsize length, jchar* out) {
    std::copy_n(Utf8::toUtf16(object(text)->value).begin() + start, length, out);
  }

  static jsize arrayLength(JNIEnv*, jarray array) {
    Object* object = Functions::object(array);
    return static_cast<jsize>(std::max(object->value.size(), object->elements.size()));
  }
  static jobject element(JNIEnv* env, jobjectArray array, jsize index) {
    jobject found = object(array)->elements[static_cast<size_t>(index)];
    ++object(found)->references;
    ++of(env)->references_;
    return found;
  }
  static void readBytes(JNIEnv*, jbyteArray array, jsize start, jsize length, jbyte* out) {
    std::copy_n(object(array)->value.begin() + start, length, out);
  }

  static jboolean hasException(JNIEnv* env) { return of(env)->pending_ ? JNI_TRUE : JNI_FALSE; }
  static void clearException(JNIEnv* env) { of(env)->pending_ = false; }

  // Finds the environment only on the main thread, since no other thread may call the platform.
  static jint getEnvironment(JavaVM* vm, void** env, jint) {
    bool attached = std::this_thread::get_id() == mainThread;
    *env = attached ? static_cast<VirtualMachine*>(vm)->machine->environment() : nullptr;
    return attached ? JNI_OK : JNI_EDETACHED;
  }

  static const JNINativeInterface* environmentTable() {
    static const JNINativeInterface functions = [] {
      auto table = emptyTable<JNINativeInterface>();
      table.FindClass = findClass;
      table.GetStaticMethodID = getMethod;
      table.CallStaticVoidMethodA = callVoidA;
      table.CallStaticIntMethodA = callA<&jvalue::i>;
      table.CallStaticLongMethodA = callA<&jvalue::j>;
      table.CallStaticBooleanMethodA = callA<&jvalue::z>;
      table.CallStaticObjectMethodA = callA<&jvalue::l>;
      table.DeleteLocalRef = release;
      table.NewString = newText;
      table.GetStringLength = textLength;
      table.GetStringRegion = readText;
      table.GetArrayLength = arrayLength;
      table.GetObjectArrayElement = element;
      table.GetByteArrayRegion = readBytes;
      table.ExceptionCheck = hasException;
      table.ExceptionClear = clearException;
      return table;
    }();
    return &functions;
  }

  static const JNIInvokeInterface* machineTable() {
    static const JNIInvokeInterface functions = [] {
      auto table = emptyTable<JNIInvokeInterface>();
      table.GetEnv = getEnvironment;
      return table;
    }();
    return &functions;
  }
};

Machine::Machine(Finder finder) : finder_(std::move(finder)) {
  env_.functions = Functions::environmentTable();
  env_.machine = this;
  vm_.functions = Functions::machineTable();
  vm_.machine = this;
}

Machine::~Machine() = default;

jobject Machine::make(const std::string& value, const Texts& elements) {
  auto* object = new Object;
  ++references_;
  object->value = value;
  for (const std::string& element : elements) object->elements.push_back(make(element, {}));
  return object;
}

void Machine::release(jobject reference) {
  Object* object = static_cast<Object*>(reference);
  if (!object || object->isClass) return;
  --references_;
  if (--object->references > 0) return;
  for (jobject element : object->elements) release(element);
  delete object;
}

std::string Machine::textOf(jobject text) { return text ? static_cast<Object*>(text)->value : std::string(); }

void Machine::addMethod(const std::string& classPath, Method method) {
  auto& type = classes_[classPath];
  if (!type) {
    type = std::make_unique<Object>();
    type->isClass = true;
  }
  type->methods.push_back(std::make_unique<Method>(std::move(method)));
}

jclass Machine::findClass(const std::string& classPath) {
  auto entry = classes_.find(classPath);
  return entry == classes_.end() ? nullptr : static_cast<jclass>(static_cast<jobject>(entry->second.get()));
}

void* Machine::find(const std::string& classPath, const std::string& method) {
  std::string name = "Java_" + classPath + "_" + method;
  std::replace(name.begin(), name.end(), '/', '_');
  void* native = finder_(name);
  if (!native) logLine("The library has no %s", name.c_str());
  return native;
}

std::vector<std::string> Machine::methods() const {
  std::vector<std::string> list;
  for (const auto& [path, type] : classes_) {
    for (const auto& method : type->methods)
      list.push_back(path + " " + method->name + " " + method->signature);
  }
  return list;
}
