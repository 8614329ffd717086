// The icon of the daily mission or the event mission. Its picture depends on the mission's state.
#pragma once

#include <vector>

#include "engine/ui/Menu.h"

class StateIcon : public Node {
 protected:
  using Node::init;
  bool init(const std::vector<const char*>& pictures, const ItemCallback& touched);  // shows picture 0
  void show(int picture);
  bool isShown(int picture) const { return items_[picture]->isVisible(); }

 private:
  std::vector<Ptr<MenuItem>> items_;
};
