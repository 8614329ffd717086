// Fits the design area, on which the game lays out its screens, into the window: as large as possible, and
// in the middle.
#pragma once

#include <SDL_video.h>

#include <algorithm>

#include "engine/base/Geometry.h"

struct Fit {
  float scale;
  Point margin;  // the free space to the left of the design area and above it
  float height;  // the design area's height

  Fit(const Size& frame, const Size& design)
      : scale(std::max(0.01f, std::min(frame.width / design.width, frame.height / design.height))),
        margin{(frame.width - design.width * scale) / 2, (frame.height - design.height * scale) / 2},
        height(design.height) {}

  Point toFrame(const Point& world) const {
    return {margin.x + world.x * scale, margin.y + (height - world.y) * scale};
  }
  Point toWorld(const Point& place) const {
    return {(place.x - margin.x) / scale, height - (place.y - margin.y) / scale};
  }
};

// The window's size in the units of mouse events.
inline Size getWindowSize(SDL_Window* window) {
  int width = 1, height = 1;
  SDL_GetWindowSize(window, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}
