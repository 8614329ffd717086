// How requests and answers are encoded in HTTP bodies.
#pragma once

#include <json/value.h>

#include <optional>
#include <string>
#include <string_view>

// The request object in a body "tag=1&size=N&data=D", or nothing when any of it is malformed.
std::optional<Json::Value> readRequestFrame(std::string_view body);

// Returns "ret=1,size=N,data=D" with the text in base64.
std::string writeAnswerFrame(std::string_view json);

// One line of JSON that ends with a line feed.
std::string writeJson(const Json::Value& value);

// Returns null for a text that is not JSON, and never throws.
Json::Value readJson(std::string_view text);
