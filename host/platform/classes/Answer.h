// The JSON answers of the sign-in services.
#pragma once

#include "engine/base/Value.h"

// {"status":0,"KIND":number,"dataString":text}
inline std::string success(const char* kind, int number, const std::string& text = {}) {
  Json::Value answer;
  answer["status"] = 0;
  answer[kind] = number;
  answer["dataString"] = text;
  return Value::write(answer);
}

inline std::string failure(int status, const std::string& message) {
  Json::Value answer;
  answer["status"] = status;
  answer["message"] = message;
  return Value::write(answer);
}
