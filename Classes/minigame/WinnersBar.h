// Tells, one after the other, what other players have won: the words run from right to left.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"

class WinnersBar : public NineSlice {
 public:
  static WinnersBar* create(const std::string& picture, float width);
  bool init(const std::string& picture, float width);
  // The text that is running stays; the next one comes from the new list.
  void set(const std::vector<std::string>& news);

 private:
  void showNext();
  std::vector<std::string> news_;
  size_t next_ = 0;
  bool runs_ = false;
};
