// Finds places for small pictures (boxes) in a large one. More boxes fit when the tallest are placed first.
#pragma once

#include <optional>
#include <vector>

class FreePlaces {
 public:
  struct Box {
    int left, top, width, height;
  };
  FreePlaces(int width, int height) : free_{{0, 0, width, height}} {}

  // Finds and takes a place for a box of this size; nothing when there is no room.
  std::optional<Box> take(int width, int height);
  void take(const Box& box);

 private:
  std::vector<Box> free_;
};
