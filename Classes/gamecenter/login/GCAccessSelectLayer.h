// Asks for the access type before the login. Nothing opens this layer.
#pragma once

#include <string>

#include "engine/scene/Layer.h"

class GCAccessSelectLayer : public Layer {
 public:
  static ::Layer* Layer(const std::string& version, int dataVersion);
  bool Init(const std::string& version, int dataVersion);
  void onEnter() override;
  void Click(Node* item);
  void Login();

 private:
  std::string version_;
  int dataVersion_ = 0;
};
