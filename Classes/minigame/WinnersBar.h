// A line of moving text about what players have won in the egg machine.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"

class WinnersBar : public NineSlice {
 public:
  static WinnersBar* create(const std::string& picture, float width);
  bool init(const std::string& picture, float width);
  void set(const std::vector<std::string>& news);
  bool clipsChildren() const override { return true; }

 private:
  void showNext();
  std::vector<std::string> news_;
  size_t next_ = 0;
  bool runs_ = false;
};
