// Rewards as pictures with their amounts, side by side.
#pragma once

#include <vector>

#include "engine/graphics/Sprite.h"

class RewardIcons {
 public:
  // An amount below 1 adds none.
  void add(const char* picture, int64_t amount);
  void addObject(int objectNo);
  void placeOn(Node* table, float y) const;  // in the middle

 private:
  std::vector<Ptr<Sprite>> icons_;
};
