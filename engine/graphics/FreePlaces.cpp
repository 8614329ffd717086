#include "engine/graphics/FreePlaces.h"

#include <algorithm>
#include <tuple>

namespace {
using Box = FreePlaces::Box;

bool overlap(const Box& a, const Box& b) {
  return a.left < b.left + b.width && b.left < a.left + a.width && a.top < b.top + b.height &&
         b.top < a.top + a.height;
}

bool holds(const Box& outer, const Box& inner) {
  return outer.left <= inner.left && outer.top <= inner.top &&
         outer.left + outer.width >= inner.left + inner.width &&
         outer.top + outer.height >= inner.top + inner.height;
}
}  // namespace

std::optional<Box> FreePlaces::take(int width, int height) {
  const Box* best = nullptr;
  for (const Box& place : free_) {
    if (place.width < width || place.height < height) continue;
    if (!best || std::tie(place.top, place.left) < std::tie(best->top, best->left)) best = &place;
  }
  if (!best) return {};
  const Box box{best->left, best->top, width, height};
  take(box);
  return box;
}

// Each box in `free_` is as large as the room around it allows, so these boxes may overlap.
void FreePlaces::take(const Box& box) {
  const auto cut = std::partition(free_.begin(), free_.end(), [&](const Box& b) { return !overlap(b, box); });
  const std::vector<Box> old(cut, free_.end());
  free_.erase(cut, free_.end());
  const int right = box.left + box.width, bottom = box.top + box.height;
  std::vector<Box> rest;
  for (const Box& b : old) {
    const int end = b.left + b.width, foot = b.top + b.height;
    if (b.left < box.left) rest.push_back({b.left, b.top, box.left - b.left, b.height});
    if (b.top < box.top) rest.push_back({b.left, b.top, b.width, box.top - b.top});
    if (right < end) rest.push_back({right, b.top, end - right, b.height});
    if (bottom < foot) rest.push_back({b.left, bottom, b.width, foot - bottom});
  }
  for (const Box& b : rest) {
    if (std::any_of(free_.begin(), free_.end(), [&](const Box& other) { return holds(other, b); })) continue;
    std::erase_if(free_, [&](const Box& other) { return holds(b, other); });
    free_.push_back(b);
  }
}
