#include "engine/services/Native.h"

namespace Native {

namespace {
JavaVM* currentMachine = nullptr;
}

void setMachine(JavaVM* machine) { currentMachine = machine; }
JavaVM* getMachine() { return currentMachine; }

JNIEnv* getEnvironment() {
  void* env = nullptr;
  if (!currentMachine || currentMachine->GetEnv(&env, JNI_VERSION_1_4) != JNI_OK) return nullptr;
  return static_cast<JNIEnv*>(env);
}

Call::Call(const char* classPath, const char* method, const char* signature) : env_(getEnvironment()) {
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
  argument.l = env_->NewStringUTF(text.c_str());
  if (argument.l) locals_.push_back(argument.l);
  args_.push_back(argument);
  return *this;
}

void Call::run() {
  if (method_) env_->CallStaticVoidMethodA(class_, method_, args_.data());
}

int Call::runInt(int missing) {
  return method_ ? env_->CallStaticIntMethodA(class_, method_, args_.data()) : missing;
}

int64_t Call::runLong(int64_t missing) {
  return method_ ? env_->CallStaticLongMethodA(class_, method_, args_.data()) : missing;
}

bool Call::runBool(bool missing) {
  return method_ ? env_->CallStaticBooleanMethodA(class_, method_, args_.data()) == JNI_TRUE : missing;
}

jobject Call::runObject() {
  jobject result = method_ ? env_->CallStaticObjectMethodA(class_, method_, args_.data()) : nullptr;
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
  const char* characters = env->GetStringUTFChars(text, nullptr);
  if (!characters) return {};
  std::string result = characters;
  env->ReleaseStringUTFChars(text, characters);
  return result;
}

std::string toBytes(JNIEnv* env, jbyteArray bytes) {
  if (!env || !bytes) return {};
  std::string result(static_cast<size_t>(env->GetArrayLength(bytes)), '\0');
  env->GetByteArrayRegion(bytes, 0, static_cast<jsize>(result.size()),
                          reinterpret_cast<jbyte*>(result.data()));
  return result;
}

}  // namespace Native
