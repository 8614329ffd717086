// Catches keys that SDL misses. A Korean input method gives keys that it does not use (the space, digits,
// Backspace, Enter, and everything with Ctrl) back to the window in a way that SDL does not know. This class
// reads them from the window system, as soon as it is clear that the input method has not used them.
#pragma once

#include <functional>
#include <string>

union SDL_Event;

class UnheardKeys {
 public:
  struct Key {
    int code = 0;      // SDL's key code
    std::string text;  // the text that the key writes, if any
  };
  explicit UnheardKeys(std::function<void(const Key&)> press) : press_(std::move(press)) {}
  void listen();                        // from now on SDL also reports the window system's key presses
  void follow(const SDL_Event& event);  // call it for each event before the event is handled
  void endFrame();

 private:
  void handBack();
  const std::function<void(const Key&)> press_;
  std::string draft_;  // what the input method is composing
  Key waiting_;
  bool isNew_ = false;  // waiting_ is from this frame; endFrame hands it out one frame later
};
