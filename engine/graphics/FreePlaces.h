// Finds room for boxes on a page. More boxes fit when the tallest are placed first.
#pragma once

#include <optional>
#include <vector>

class FreePlaces {
 public:
  struct Box {
    int left, top, width, height;
  };
  FreePlaces(int width, int height) : free_{{0, 0, width, height}} {}

  // Takes a box as near to the top as possible; of several such places, the leftmost.
  std::optional<Box> take(int width, int height);
  void take(const Box& box);

 private:
  std::vector<Box> free_;  // the free boxes, each as large as possible; they overlap
};
