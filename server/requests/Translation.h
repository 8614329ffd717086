// The translation service, as far as the sample content knows words.
#pragma once

#include <json/value.h>

#include <string>

#include "server/Content.h"

// The service's answer; `target` is a language as it calls them, "zh-CN".
Json::Value translation(const Content& content, const std::string& text, const std::string& target);
