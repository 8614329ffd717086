// An icon of the HUD with a picture for each state of what it opens.
#pragma once

#include <vector>

#include "engine/ui/Menu.h"

class StateIcon : public Node {
 protected:
  using Node::init;
  bool init(const std::vector<const char*>& pictures, const ItemCallback& touched);  // shows the first
  void show(int picture);  // another number shows none
  bool isShown(int picture) const { return items_[picture]->isVisible(); }

 private:
  std::vector<Ptr<MenuItem>> items_;
};
