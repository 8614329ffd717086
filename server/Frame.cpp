#include "Frame.h"

#include <json/reader.h>
#include <json/writer.h>

#include <charconv>
#include <memory>

#include "core/GCBase64P.h"

namespace {

std::optional<std::string_view> takeField(std::string_view& text, std::string_view name) {
  if (!text.starts_with(name)) return std::nullopt;
  text.remove_prefix(name.size());
  std::string_view value = text.substr(0, text.find('&'));
  text.remove_prefix(value.size());
  return value;
}

bool isNumber(std::string_view text, size_t expected) {
  size_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() && number == expected;
}

}  // namespace

std::optional<Json::Value> readRequestFrame(std::string_view body) {
  auto tag = takeField(body, "tag=");
  auto size = takeField(body, "&size=");
  auto data = takeField(body, "&data=");
  if (!tag || !size || !data || !body.empty()) return std::nullopt;
  if (!isNumber(*tag, 1) || !isNumber(*size, data->size())) return std::nullopt;
  std::string json;
  if (GCBase64P::base64_decode(*data, json) <= 0) return std::nullopt;
  const Json::Value request = readJson(json);
  if (!request.isObject()) return std::nullopt;
  return request;
}

std::string writeAnswerFrame(std::string_view json) {
  std::string data;
  GCBase64P::base64_encode(json, data);
  return "ret=1,size=" + std::to_string(data.size()) + ",data=" + data;
}

std::string writeJson(const Json::Value& value) {
  static const Json::StreamWriterBuilder builder = [] {
    Json::StreamWriterBuilder compact;
    compact["indentation"] = "";
    return compact;
  }();
  return Json::writeString(builder, value) + "\n";
}

Json::Value readJson(std::string_view text) {
  static const Json::CharReaderBuilder builder;
  Json::Value value;
  try {
    std::unique_ptr<Json::CharReader> reader(builder.newCharReader());
    if (reader->parse(text.data(), text.data() + text.size(), &value, nullptr)) return value;
  } catch (const Json::Exception&) {  // the reader throws at deep nesting
  }
  return Json::Value();
}
