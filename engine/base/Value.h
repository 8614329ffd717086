// Tolerant reading of values from outside (server answers, property lists, design data). Numbers, texts and
// truth values are converted into each other. A missing or unsuitable value gives the fallback.
#pragma once

#include <json/json.h>

#include <algorithm>
#include <cstdint>
#include <string>

struct Value {
  // Limits of whole numbers, low enough that adding a small number cannot overflow.
  static constexpr int64_t kMostNumber = 1'000'000'000'000'000;
  static constexpr int kMostInteger = 2'000'000'000;
  static int64_t toNumber(int64_t value) { return std::clamp(value, -kMostNumber, kMostNumber); }
  static int toInteger(int64_t value) {
    return static_cast<int>(std::clamp<int64_t>(value, -kMostInteger, kMostInteger));
  }

  static std::string text(const Json::Value& value, const std::string& fallback = {});
  static int64_t number(const Json::Value& value, int64_t fallback = 0);  // drops decimal places
  static int integer(const Json::Value& value, int fallback = 0);
  static double real(const Json::Value& value, double fallback = 0);
  // True for every number except 0, and for "true", "yes" and "y".
  static bool truth(const Json::Value& value, bool fallback = false);

  // The null value when there is no such member or element.
  static const Json::Value& member(const Json::Value& object, const char* key);
  static const Json::Value& element(const Json::Value& array, size_t index);

  static std::string text(const Json::Value& object, const char* key, const std::string& fallback = {}) {
    return text(member(object, key), fallback);
  }
  static int64_t number(const Json::Value& object, const char* key, int64_t fallback = 0) {
    return number(member(object, key), fallback);
  }
  static int integer(const Json::Value& object, const char* key, int fallback = 0) {
    return integer(member(object, key), fallback);
  }
  static double real(const Json::Value& object, const char* key, double fallback = 0) {
    return real(member(object, key), fallback);
  }
  static bool truth(const Json::Value& object, const char* key, bool fallback = false) {
    return truth(member(object, key), fallback);
  }

  // For an invalid JSON text, returns false and sets `out` to null.
  static bool parse(const std::string& text, Json::Value& out);
  static std::string write(const Json::Value& value);  // JSON on one line

  // Reads an XML property list; null when unreadable.
  static Json::Value plist(const std::string& path);
  static Json::Value plistFromText(const std::string& xml);
};
