// How requests and answers are encoded in HTTP bodies.
#pragma once

#include <json/value.h>

#include <optional>
#include <string>
#include <string_view>

// Reads a body "tag=1&size=N&data=D", where D is a JSON object in base64 and N the length of D. Returns
// nothing when the body is malformed.
std::optional<Json::Value> readRequestFrame(std::string_view body);

// Returns "ret=1,size=N,data=D", where D is `json` in base64 and N the length of D.
std::string writeAnswerFrame(std::string_view json);

// One line of JSON that ends with a line feed.
std::string writeJson(const Json::Value& value);

// Returns null for a text that is not JSON.
Json::Value readJson(std::string_view text);
