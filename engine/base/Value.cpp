#include "engine/base/Value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <memory>
#include <string_view>

namespace {
constexpr int kMaxNesting = 200;

std::string_view trimmed(std::string_view text) {
  const auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; };
  while (!text.empty() && blank(text.front())) text.remove_prefix(1);
  while (!text.empty() && blank(text.back())) text.remove_suffix(1);
  // from_chars refuses a plus sign.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

bool toReal(std::string_view text, double& out) {
  text = trimmed(text);
  if (text.empty()) return false;
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return false;
  out = value;
  return true;
}

int64_t cut(double value) {
  constexpr auto kMost = static_cast<double>(Value::kMostNumber);
  return std::isnan(value) ? 0 : static_cast<int64_t>(std::clamp(value, -kMost, kMost));
}

int truthOf(std::string_view text) {
  std::string word(trimmed(text));
  std::transform(word.begin(), word.end(), word.begin(), [](unsigned char c) { return std::tolower(c); });
  if (word == "true" || word == "yes" || word == "y") return 1;
  if (word == "false" || word == "no" || word == "n") return 0;
  return -1;
}

template <class Number>
std::string digits(Number number) {
  char buffer[40];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr};
}
}  // namespace

std::string Value::text(const Json::Value& value, const std::string& fallback) {
  switch (value.type()) {
    case Json::stringValue:
      return value.asString();
    case Json::intValue:
      return digits(value.asInt64());
    case Json::uintValue:
      return digits(value.asUInt64());
    case Json::realValue:
      return digits(value.asDouble());
    case Json::booleanValue:
      return value.asBool() ? "true" : "false";
    default:
      return fallback;
  }
}

int64_t Value::number(const Json::Value& value, int64_t fallback) {
  switch (value.type()) {
    case Json::intValue:
      return toNumber(value.asInt64());
    case Json::uintValue:
      return static_cast<int64_t>(std::min<uint64_t>(value.asUInt64(), kMostNumber));
    case Json::realValue:
      return cut(value.asDouble());
    case Json::booleanValue:
      return value.asBool();
    case Json::stringValue:
      break;
    default:
      return fallback;
  }
  const std::string whole = value.asString();
  const std::string_view text = trimmed(whole);
  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return toNumber(number);
  double real = 0;
  if (toReal(text, real)) return cut(real);
  const int truth = truthOf(text);
  return truth < 0 ? fallback : truth;
}

int Value::integer(const Json::Value& value, int fallback) { return toInteger(number(value, fallback)); }

double Value::real(const Json::Value& value, double fallback) {
  if (value.isDouble()) return value.asDouble();  // isDouble is also true for whole numbers
  if (value.isBool()) return value.asBool();
  double real = 0;
  return value.isString() && toReal(value.asString(), real) ? real : fallback;
}

bool Value::truth(const Json::Value& value, bool fallback) {
  if (value.isBool()) return value.asBool();
  if (value.isDouble()) return value.asDouble() != 0;
  if (!value.isString()) return fallback;
  const std::string text = value.asString();
  double real = 0;
  if (toReal(text, real)) return real != 0;
  const int truth = truthOf(text);
  return truth < 0 ? fallback : truth == 1;
}

const Json::Value& Value::member(const Json::Value& object, const char* key) {
  if (!object.isObject()) return Json::Value::nullSingleton();
  const Json::Value* found = object.find(key, key + std::char_traits<char>::length(key));
  return found ? *found : Json::Value::nullSingleton();
}

const Json::Value& Value::element(const Json::Value& array, size_t index) {
  if (!array.isArray() || index >= array.size()) return Json::Value::nullSingleton();
  return array[static_cast<Json::ArrayIndex>(index)];
}

bool Value::parse(const std::string& text, Json::Value& out) {
  out = Json::Value();
  Json::CharReaderBuilder builder;
  builder["collectComments"] = false;
  builder["stackLimit"] = kMaxNesting;
  builder["failIfExtra"] = true;
  const std::unique_ptr<Json::CharReader> reader(builder.newCharReader());
  try {
    if (reader->parse(text.data(), text.data() + text.size(), &out, nullptr)) return true;
  } catch (const std::exception&) {  // the text is nested too deeply, see kMaxNesting
  }
  out = Json::Value();
  return false;
}

std::string Value::write(const Json::Value& value) {
  Json::StreamWriterBuilder builder;
  builder["indentation"] = "";
  builder["emitUTF8"] = true;
  return Json::writeString(builder, value);
}
