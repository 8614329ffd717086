// Calls `read` for each entry of a list in a server's answer. The list may be missing.
#pragma once

#include "engine/base/Log.h"
#include "engine/base/Value.h"

template <class Read>
void forEachEntry(const Json::Value& answer, const char* name, Read read) {
  const Json::Value& list = Value::member(answer, name);
  if (!list.isArray()) return;
  for (const Json::Value& entry : list) {
    if (entry.isObject()) {
      read(entry);
    } else {
      logLine("%s: an entry is no object", name);
    }
  }
}
