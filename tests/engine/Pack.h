// Reads the files in a resource pack. ResourcePack.cpp describes the format.
#pragma once

#include <cstring>
#include <map>
#include <string>

#include "engine/services/Files.h"

inline std::map<std::string, std::string> readPack(const std::string& path) {
  std::map<std::string, std::string> files;
  std::string pack;
  if (!Files::instance().read(path, pack)) return files;
  auto number = [&](size_t at, size_t size) {
    size_t value = 0;
    std::memcpy(&value, &pack.at(at), size);
    return value;
  };
  size_t count = number(2, 2), name = 4 * count + 9;
  for (size_t i = 0; i < count; name += 1 + number(name, 1), ++i) {
    size_t start = number(4 + 4 * i, 4), end = number(8 + 4 * i, 4);
    files[pack.substr(name + 1, number(name, 1))] = pack.substr(start, end - start);
  }
  return files;
}
