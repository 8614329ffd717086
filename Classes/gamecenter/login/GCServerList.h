// The list of game servers, and the move to another one.
#pragma once

class Layer;

struct GCServerList {
  static ::Layer* Layer(int tag);
};
