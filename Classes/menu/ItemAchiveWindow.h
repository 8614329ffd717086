// Shows a found item for a moment, together with its collection.
#pragma once

#include "engine/scene/Node.h"

class ItemAchiveWindow : public Node {
 public:
  static ItemAchiveWindow* create(int itemNo);
  using Node::init;
  bool init(int itemNo);
  void onExit() override;

 private:
  void addItem(int no, int place);
};
