// Reports keys that SDL misses while a Korean input method is on, such as the space and Enter.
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
  void listen();
  // Call it for each event before the event is handled. Returns true for a sign that must wait, since it has
  // ended a Korean syllable that SDL reports only after it.
  bool follow(const SDL_Event& event);
  void endFrame();

 private:
  void handBack();
  const std::function<void(const Key&)> press_;
  std::string draft_;  // what the input method is composing
  Key waiting_;
  bool isNew_ = false;  // waiting_ is from this frame
};
