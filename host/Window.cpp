#include "host/Window.h"

#include <SDL.h>

#include <cmath>
#include <cstring>

#include "host/platform/Fit.h"
#include "host/platform/Overlay.h"

void Window::handle(const SDL_Event& event) {
  if (!overlay_.handleEvent(event)) engine_.handleEvent(&event);
}

Point Window::toWindow(const Point& point) const {
  Point place = Fit(getWindowSize(engine_.window()), engine_.designSize()).toFrame(point);
  return {std::round(place.x), std::round(place.y)};
}

void Window::sendButton(bool down, const Point& point) {
  Point at = toWindow(point);
  SDL_Event event{};
  event.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.state = down ? SDL_PRESSED : SDL_RELEASED;
  event.button.clicks = 1;
  event.button.x = static_cast<int>(at.x);
  event.button.y = static_cast<int>(at.y);
  held_ = down;
  handle(event);
}

void Window::press(const Point& point) { sendButton(true, point); }
void Window::release(const Point& point) { sendButton(false, point); }

void Window::move(const Point& point) {
  Point at = toWindow(point);
  SDL_Event event{};
  event.type = SDL_MOUSEMOTION;
  event.motion.state = held_ ? SDL_BUTTON_LMASK : 0;
  event.motion.x = static_cast<int>(at.x);
  event.motion.y = static_cast<int>(at.y);
  handle(event);
}

void Window::touch(int finger, const Point& point, Finger what) {
  const Size size = getWindowSize(engine_.window());
  const Point at = toWindow(point);
  SDL_Event event{};
  event.type = what == Down ? SDL_FINGERDOWN : what == Move ? SDL_FINGERMOTION : SDL_FINGERUP;
  event.tfinger.fingerId = finger;
  event.tfinger.x = at.x / size.width;
  event.tfinger.y = at.y / size.height;
  handle(event);
}

void Window::key(int key) {
  for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
    SDL_Event event{};
    event.type = type;
    event.key.state = type == SDL_KEYDOWN ? SDL_PRESSED : SDL_RELEASED;
    event.key.keysym.sym = key;
    event.key.keysym.scancode = SDL_GetScancodeFromKey(key);
    handle(event);
  }
}

void Window::type(const std::string& text) {
  constexpr size_t kRoom = SDL_TEXTINPUTEVENT_TEXT_SIZE - 1;
  for (size_t start = 0; start < text.size();) {
    size_t end = std::min(start + kRoom, text.size());
    while (end < text.size() && (text[end] & 0xc0) == 0x80) --end;
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    memcpy(event.text.text, text.data() + start, end - start);
    handle(event);
    start = end;
  }
}
