// Calls static methods of the application's platform layer. When a method does not exist or throws, the call
// returns its `missing` value or nullopt.
#pragma once

#include <jni.h>

#include <optional>
#include <string>
#include <vector>

namespace Native {

void setMachine(JavaVM* machine);  // null: no platform layer
JNIEnv* getEnvironment();          // null without a platform layer, and on threads that cannot call it

using Text = const std::string&;

// One call of a method: use `arg` for each argument, then a `run` function.
class Call {
 public:
  Call(const char* classPath, const char* method, const char* signature);
  ~Call();
  Call(const Call&) = delete;
  Call& operator=(const Call&) = delete;
  // Whether the method exists and has not thrown.
  explicit operator bool() const { return method_ != nullptr; }

  Call& arg(int value);
  Call& arg(int64_t value);
  Call& arg(bool value);
  Call& arg(const std::string& text);
  Call& arg(const char* text) { return arg(std::string(text)); }

  void run();
  int runInt(int missing = 0);
  int64_t runLong(int64_t missing = 0);
  bool runBool(bool missing = false);
  // When the method returns null, the result is nullopt.
  std::optional<std::string> runBytes();
  std::optional<std::string> runText();
  std::optional<std::vector<std::string>> runTexts();

 private:
  jobject runObject();
  bool hasThrown();
  JNIEnv* env_ = nullptr;
  std::string name_;
  jclass class_ = nullptr;
  jmethodID method_ = nullptr;
  std::vector<jvalue> args_;
  std::vector<jobject> locals_;
};

// Null gives an empty text.
std::string toText(JNIEnv* env, jstring text);
std::string toBytes(JNIEnv* env, jbyteArray bytes);

}  // namespace Native
