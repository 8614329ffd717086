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
  std::string modified;  // the same text in the interface's own form, once somebody has asked for it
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

// The interface's own text form: each sixteen-bit unit by itself in one to three bytes.
std::string toModified(const std::string& text) {
  std::string bytes;
  for (char16_t unit : Utf8::toUtf16(text)) {
    if (unit != 0 && unit < 0x80) {
      bytes += static_cast<char>(unit);
      continue;
    }
    if (unit >= 0x800) bytes += static_cast<char>(0xE0 | unit >> 12);
    bytes += static_cast<char>(unit < 0x800 ? 0xC0 | unit >> 6 : 0x80 | (unit >> 6 & 0x3F));
    bytes += static_cast<char>(0x80 | (unit & 0x3F));
  }
  return bytes;
}

// Signs of four bytes do not exist in that form.
std::string fromModified(const std::string& bytes) {
  std::u16string units;
  Utf8::forEach(bytes, [&](char32_t sign) { units += sign < 0x10000 ? static_cast<char16_t>(sign) : u'?'; });
  return Utf8::fromUtf16(units);
}

// A table whose every entry answers with a clear message instead of a jump to nowhere.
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

// The functions behind both tables.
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

  // The argument list of a method as values; its signature tells their kinds.
  static std::vector<jvalue> collect(jmethodID method, va_list list) {
    std::vector<jvalue> values;
    const std::string& signature = reinterpret_cast<Method*>(method)->signature;
    for (size_t i = 1; signature[i] != ')'; ++i) {
      jvalue value;
      value.j = 0;
      if (signature[i] == 'I') value.i = va_arg(list, jint);
      if (signature[i] == 'J') value.j = va_arg(list, jlong);
      if (signature[i] == 'Z') value.z = static_cast<jboolean>(va_arg(list, int));
      if (signature[i] == 'L') {
        value.l = va_arg(list, jobject);
        i = signature.find(';', i);
      }
      values.push_back(value);
    }
    return values;
  }

  static jint version(JNIEnv*) { return JNI_VERSION_1_6; }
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
  static void callVoidV(JNIEnv* env, jclass, jmethodID method, va_list list) {
    call(env, method, collect(method, list).data());
  }
  // A result lies in the member of jvalue that has its kind.
  template <auto kMember>
  static auto callA(JNIEnv* env, jclass, jmethodID method, const jvalue* values) {
    return call(env, method, values).*kMember;
  }
  template <auto kMember>
  static auto callV(JNIEnv* env, jclass, jmethodID method, va_list list) {
    return call(env, method, collect(method, list).data()).*kMember;
  }

  static void release(JNIEnv* env, jobject object) { of(env)->release(object); }
  static jobject share(JNIEnv* env, jobject reference) {
    if (!reference || object(reference)->isClass) return reference;
    ++object(reference)->references;
    ++of(env)->references_;
    return reference;
  }

  static jstring newText(JNIEnv* env, const jchar* units, jsize length) {
    const std::u16string text(reinterpret_cast<const char16_t*>(units), static_cast<size_t>(length));
    return of(env)->toNative(Utf8::fromUtf16(text));
  }
  static jsize textLength(JNIEnv*, jstring text) {
    return static_cast<jsize>(Utf8::toUtf16(object(text)->value).size());
  }
  static void readText(JNIEnv*, jstring text, jsize start, jsize length, jchar* out) {
    const std::u16string units = Utf8::toUtf16(object(text)->value);
    if (start < 0 || length < 0 || static_cast<size_t>(start) + static_cast<size_t>(length) > units.size())
      return;
    std::copy_n(units.begin() + start, length, out);
  }
  static jstring newModifiedText(JNIEnv* env, const char* text) {
    return text ? of(env)->toNative(fromModified(text)) : nullptr;
  }
  static const char* modifiedText(JNIEnv*, jstring text, jboolean* isCopy) {
    if (isCopy) *isCopy = JNI_FALSE;
    object(text)->modified = toModified(object(text)->value);
    return object(text)->modified.c_str();
  }
  static void releaseModifiedText(JNIEnv*, jstring, const char*) {}
  static jsize modifiedLength(JNIEnv*, jstring text) {
    return static_cast<jsize>(toModified(object(text)->value).size());
  }

  static jsize arrayLength(JNIEnv*, jarray array) {
    Object* object = Functions::object(array);
    return static_cast<jsize>(std::max(object->value.size(), object->elements.size()));
  }
  static jobject element(JNIEnv* env, jobjectArray array, jsize index) {
    auto& elements = object(array)->elements;
    if (index < 0 || static_cast<size_t>(index) >= elements.size()) return nullptr;
    return share(env, elements[static_cast<size_t>(index)]);
  }
  static jbyteArray newBytes(JNIEnv* env, jsize length) {
    return of(env)->toNative(Bytes{std::string(static_cast<size_t>(std::max(length, 0)), '\0')});
  }
  static jbyte* bytes(JNIEnv*, jbyteArray array, jboolean* isCopy) {
    if (isCopy) *isCopy = JNI_FALSE;
    return reinterpret_cast<jbyte*>(object(array)->value.data());
  }
  static void releaseBytes(JNIEnv*, jbyteArray, jbyte*, jint) {}
  static void readBytes(JNIEnv*, jbyteArray array, jsize start, jsize length, jbyte* out) {
    const std::string& value = object(array)->value;
    if (start < 0 || length < 0 || static_cast<size_t>(start) + static_cast<size_t>(length) > value.size())
      return;
    std::memcpy(out, value.data() + start, static_cast<size_t>(length));
  }
  static void writeBytes(JNIEnv*, jbyteArray array, jsize start, jsize length, const jbyte* in) {
    std::string& value = object(array)->value;
    if (start < 0 || length < 0 || static_cast<size_t>(start) + static_cast<size_t>(length) > value.size())
      return;
    std::memcpy(value.data() + start, in, static_cast<size_t>(length));
  }

  static jboolean hasException(JNIEnv* env) { return of(env)->pending_ ? JNI_TRUE : JNI_FALSE; }
  static void clearException(JNIEnv* env) { of(env)->pending_ = false; }
  static jint getVirtualMachine(JNIEnv* env, JavaVM** vm) {
    *vm = of(env)->machine();
    return JNI_OK;
  }

  // The game's one thread is the only one that may call the platform.
  static jint getEnvironment(JavaVM* vm, void** env, jint) {
    bool attached = std::this_thread::get_id() == mainThread;
    *env = attached ? static_cast<VirtualMachine*>(vm)->machine->environment() : nullptr;
    return attached ? JNI_OK : JNI_EDETACHED;
  }
  static jint attach(JavaVM* vm, JNIEnv** env, void*) {
    return getEnvironment(vm, reinterpret_cast<void**>(env), JNI_VERSION_1_4);
  }
  static jint detach(JavaVM*) { return JNI_OK; }

  static const JNINativeInterface* environmentTable() {
    static const JNINativeInterface functions = [] {
      auto table = emptyTable<JNINativeInterface>();
      table.GetVersion = version;
      table.FindClass = findClass;
      table.GetStaticMethodID = getMethod;
      table.CallStaticVoidMethodA = callVoidA;
      table.CallStaticVoidMethodV = callVoidV;
      table.CallStaticIntMethodA = callA<&jvalue::i>;
      table.CallStaticIntMethodV = callV<&jvalue::i>;
      table.CallStaticLongMethodA = callA<&jvalue::j>;
      table.CallStaticLongMethodV = callV<&jvalue::j>;
      table.CallStaticBooleanMethodA = callA<&jvalue::z>;
      table.CallStaticBooleanMethodV = callV<&jvalue::z>;
      table.CallStaticObjectMethodA = callA<&jvalue::l>;
      table.CallStaticObjectMethodV = callV<&jvalue::l>;
      table.DeleteLocalRef = release;
      table.DeleteGlobalRef = release;
      table.NewLocalRef = share;
      table.NewGlobalRef = share;
      table.NewString = newText;
      table.GetStringLength = textLength;
      table.GetStringRegion = readText;
      table.NewStringUTF = newModifiedText;
      table.GetStringUTFChars = modifiedText;
      table.ReleaseStringUTFChars = releaseModifiedText;
      table.GetStringUTFLength = modifiedLength;
      table.GetArrayLength = arrayLength;
      table.GetObjectArrayElement = element;
      table.NewByteArray = newBytes;
      table.GetByteArrayElements = bytes;
      table.ReleaseByteArrayElements = releaseBytes;
      table.GetByteArrayRegion = readBytes;
      table.SetByteArrayRegion = writeBytes;
      table.ExceptionCheck = hasException;
      table.ExceptionClear = clearException;
      table.GetJavaVM = getVirtualMachine;
      return table;
    }();
    return &functions;
  }

  static const JNIInvokeInterface* machineTable() {
    static const JNIInvokeInterface functions = [] {
      auto table = emptyTable<JNIInvokeInterface>();
      table.GetEnv = getEnvironment;
      table.AttachCurrentThread = attach;
      table.AttachCurrentThreadAsDaemon = attach;
      table.DetachCurrentThread = detach;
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
