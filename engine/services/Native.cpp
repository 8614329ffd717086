#include "engine/services/Native.h"

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"

namespace Native {

namespace {
JavaVM* currentMachine = nullptr;
}

void setMachine(JavaVM* machine) { currentMachine = machine; }

JNIEnv* getEnvironment() {
  void* env = nullptr;
  if (!currentMachine || currentMachine->GetEnv(&env, JNI_VERSION_1_4) != JNI_OK) return nullptr;
  return static_cast<JNIEnv*>(env);
}

Call::Call(const char* classPath, const char* method, const char* signature)
    : env_(getEnvironment()), name_(std::string(classPath) + "." + method) {
  if (!env_) return;
  class_ = env_->FindClass(classPath);
  if (class_) method_ = env_->GetStaticMethodID(class_, method, signature);
  if (!method_) env_->ExceptionClear();
}

Call::~Call() {
  for (jobject local : locals_) env_->DeleteLocalRef(local);
  if (class_) env_->DeleteLocalRef(class_);
}

Call& Call::arg(int value) {
  jvalue argument;
  argument.i = value;
  args_.push_back(argument);
  return *this;
}

Call& Call::arg(int64_t value) {
  jvalue argument;
  argument.j = value;
  args_.push_back(argument);
  return *this;
}

Call& Call::arg(bool value) {
  jvalue argument;
  argument.z = value ? JNI_TRUE : JNI_FALSE;
  args_.push_back(argument);
  return *this;
}

Call& Call::arg(const std::string& text) {
  if (!method_) return *this;
  jvalue argument;
  // NewStringUTF would garble emoji, so the text is passed as UTF-16.
  const std::u16string units = Utf8::toUtf16(text);
  argument.l =
      env_->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
  if (argument.l) locals_.push_back(argument.l);
  args_.push_back(argument);
  hasThrown();
  return *this;
}

// Clears an exception that the platform layer has thrown, and returns whether there was one. After an
// exception, this Call acts as if its method did not exist.
bool Call::hasThrown() {
  if (!method_ || !env_->ExceptionCheck()) return false;
  env_->ExceptionClear();
  method_ = nullptr;
  platformLog(LogPriority::Warning, "platform", "%s has thrown an exception", name_.c_str());
  return true;
}

void Call::run() {
  if (method_) env_->CallStaticVoidMethodA(class_, method_, args_.data());
  hasThrown();
}

int Call::runInt(int missing) {
  const int result = method_ ? env_->CallStaticIntMethodA(class_, method_, args_.data()) : missing;
  return hasThrown() ? missing : result;
}

int64_t Call::runLong(int64_t missing) {
  const int64_t result = method_ ? env_->CallStaticLongMethodA(class_, method_, args_.data()) : missing;
  return hasThrown() ? missing : result;
}

bool Call::runBool(bool missing) {
  const bool result =
      method_ ? env_->CallStaticBooleanMethodA(class_, method_, args_.data()) == JNI_TRUE : missing;
  return hasThrown() ? missing : result;
}

jobject Call::runObject() {
  jobject result = method_ ? env_->CallStaticObjectMethodA(class_, method_, args_.data()) : nullptr;
  if (hasThrown()) return nullptr;
  if (result) locals_.push_back(result);
  return result;
}

std::optional<std::string> Call::runBytes() {
  auto* bytes = static_cast<jbyteArray>(runObject());
  if (!bytes) return std::nullopt;
  return toBytes(env_, bytes);
}

std::optional<std::string> Call::runText() {
  auto* text = static_cast<jstring>(runObject());
  if (!text) return std::nullopt;
  return toText(env_, text);
}

std::optional<std::vector<std::string>> Call::runTexts() {
  auto* array = static_cast<jobjectArray>(runObject());
  if (!array) return std::nullopt;
  std::vector<std::string> texts;
  for (jsize i = 0, count = env_->GetArrayLength(array); i < count; ++i) {
    auto* text = static_cast<jstring>(env_->GetObjectArrayElement(array, i));
    texts.push_back(toText(env_, text));
    if (text) env_->DeleteLocalRef(text);
  }
  return texts;
}

std::string toText(JNIEnv* env, jstring text) {
  if (!env || !text) return {};
  std::u16string units(static_cast<size_t>(env->GetStringLength(text)), u'\0');
  env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
  return Utf8::fromUtf16(units);
}

std::string toBytes(JNIEnv* env, jbyteArray bytes) {
  if (!env || !bytes) return {};
  std::string result(static_cast<size_t>(env->GetArrayLength(bytes)), '\0');
  env->GetByteArrayRegion(bytes, 0, static_cast<jsize>(result.size()),
                          reinterpret_cast<jbyte*>(result.data()));
  return result;
}

}  // namespace Native
