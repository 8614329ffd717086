// The native interface to the application's platform layer: static calls by class path, method name and
// signature. Each call looks the method up anew; for a missing class or method, and for a method that throws,
// the `missing` value is returned. Exceptions are logged.
#pragma once

#include <jni.h>

#include <optional>
#include <string>
#include <vector>

namespace Native {

void setMachine(JavaVM* machine);  // null: no platform layer
JNIEnv* getEnvironment();          // of the calling thread; null without a machine

using Text = const std::string&;

// One call of a method: use `arg` for each argument, then a `run` function. The destructor frees the Java
// objects.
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
  std::optional<std::string> runBytes();               // a byte array; none when missing or null
  std::optional<std::string> runText();                // a string
  std::optional<std::vector<std::string>> runTexts();  // an array of strings

 private:
  jobject runObject();  // null when missing
  // Clears an exception if there is one; the method then counts as missing.
  bool hasThrown();
  JNIEnv* env_ = nullptr;
  std::string name_;
  jclass class_ = nullptr;
  jmethodID method_ = nullptr;
  std::vector<jvalue> args_;
  std::vector<jobject> locals_;
};

// Convert Java arguments of functions that the game exports; null gives an empty text.
std::string toText(JNIEnv* env, jstring text);
std::string toBytes(JNIEnv* env, jbyteArray bytes);

}  // namespace Native
