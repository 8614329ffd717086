// An off-screen window to measure drawing in.
#pragma once

#include <SDL.h>

#include "engine/scene/Director.h"

inline bool openWindow() {
  View::setOptions({1280, 720, true});
  Director::instance().setView(View::create("bench"));
  return Director::instance().getView();
}

// Waits until everything is drawn, by reading a pixel.
inline void waitForDevice() {
  uint32_t pixel = 0;
  SDL_Rect corner{0, 0, 1, 1};
  SDL_RenderReadPixels(Director::instance().getView()->getDevice(), &corner, SDL_PIXELFORMAT_RGBA32, &pixel,
                       4);
}
