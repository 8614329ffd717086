// The login page: from the version check to the start of the game.
#pragma once

#include <string>

class Layer;

struct GCLoginCenter {
  static ::Layer* Layer(const std::string& version, int dataVersion);
};
