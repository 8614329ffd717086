// Sends the events of the window to the overlay and the game. Functions such as `press` and `key` imitate
// such events; `point` counts from the scene's lower left corner, in the units of `EngineHost::designSize`.
#pragma once

#include <string>

#include "engine/Entry.h"

class Overlay;
union SDL_Event;

class Window {
 public:
  Window(EngineHost& engine, Overlay& overlay) : engine_(engine), overlay_(overlay) {}

  void handle(const SDL_Event& event);

  void press(const Point& point);
  void move(const Point& point);
  void release(const Point& point);
  enum Finger { Down, Move, Up };
  void touch(int finger, const Point& point, Finger what);
  void key(int key);  // an SDL key code
  void type(const std::string& text);
  bool isHeld() const { return held_; }

 private:
  void sendButton(bool down, const Point& point);
  Point toWindow(const Point& point) const;
  EngineHost& engine_;
  Overlay& overlay_;
  bool held_ = false;
};
