// The form in which requests and answers travel.
#pragma once

#include <json/value.h>

#include <optional>
#include <string>
#include <string_view>

// The request object in a body "tag=1&size=N&data=D", or nothing when any of it is malformed.
std::optional<Json::Value> readRequestFrame(std::string_view body);

// "ret=1,size=N,data=D".
std::string writeAnswerFrame(std::string_view json);

// One line of JSON that ends with a line feed.
std::string writeJson(const Json::Value& value);

// Null for anything that is not JSON. Never throws.
Json::Value readJson(std::string_view text);
