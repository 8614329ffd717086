// The player chooses the server to enter.
#pragma once

#include <string>

class Layer;

struct GCAccessSelectLayer {
  static ::Layer* Layer(const std::string& version, int dataVersion);
};
