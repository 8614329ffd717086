// Keys that SDL does not hear. A Korean input method hands those that it has no use for back to the window in
// a way of its own: the space, digits, Backspace, Enter, and whatever is pressed with Ctrl. Here they are
// taken from the window system itself, once it is clear that the input method has made nothing of them.
#pragma once

#include <functional>
#include <string>

union SDL_Event;

class UnheardKeys {
 public:
  struct Key {
    int code = 0;      // as SDL names it
    std::string text;  // that it writes, if any
  };
  explicit UnheardKeys(std::function<void(const Key&)> press) : press_(std::move(press)) {}
  void listen();                        // the window system tells of every key from now on
  void follow(const SDL_Event& event);  // each one, before it is handled
  void endFrame();

 private:
  void handBack();
  const std::function<void(const Key&)> press_;
  std::string draft_;  // what the input method is composing
  Key waiting_;
  bool isNew_ = false;  // what it makes of the key comes with the next frame at the latest
};
