// Shows the terms of use and the privacy terms (`information`) until the player has agreed to both.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GCTermAgreeLayer : public Layer {
 public:
  using Terms = std::vector<std::string>;  // paragraphs
  static GCTermAgreeLayer* Layer(const Terms& information, const Terms& use);
  bool Init(const Terms& information, const Terms& use);
  void ToggleUseTerm(Node* sender);
  void ToggleInfoTerm(Node* sender);
  void MoveNext(float elapsed);

 private:
  void addTerms(const Terms& terms, const Point& place);
  void agree(const char* setting, const ToggleItem* toggle);
  Ptr<ToggleItem> useToggle_, infoToggle_;
};
