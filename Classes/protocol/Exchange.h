// One question to the game server, until its answer is there. When an answer gets lost nobody knows whether
// the server has done what was asked. So the question goes out again under the same key: the server does it
// once, and repeats its first answer.
#pragma once

#include <json/json.h>

#include <functional>
#include <string>

struct Reply {
  bool isLost = false;      // however often it was asked
  bool isRepeated = false;  // the answer may be an old one: its totals lack what has changed since
  Json::Value answer = {};
};

// Waits as long as the game scene lives.
void exchange(const std::string& endpoint, const Json::Value& request,
              const std::function<void(const Reply&)>& replied, bool mayRepeat = true);
