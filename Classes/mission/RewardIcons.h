// Rewards as pictures with their amounts, side by side.
#pragma once

#include <vector>

#include "engine/graphics/Sprite.h"

class RewardIcons {
 public:
  // Adds nothing if the amount is below 1.
  void add(const char* picture, int64_t amount);
  void addObject(int objectNo);
  void placeOn(Node* table, float y) const;  // adds the pictures to `table` as a centred row

 private:
  std::vector<Ptr<Sprite>> icons_;
};
