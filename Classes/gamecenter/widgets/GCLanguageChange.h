// The language page.
#pragma once

class Layer;

struct GCLanguageChange {
  static ::Layer* Layer();
};
