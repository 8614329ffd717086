// The graphics memory behind textures. A texture begins on a page of its own, and each turn to another page
// costs a draw call. So what frames draw in turns, as a room does whose things stand before and behind each
// other, moves to the one page that the renderer shares out. That page never grows: what is no longer drawn
// makes way.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class Texture;
struct SDL_Texture;

class TexturePage : public Ref {
 public:
  static TexturePage* createShared();
  ~TexturePage() override;
  bool init(int width, int height, int access);
  SDL_Texture* getDevice() const;  // null when the window it was made for has gone

  // Takes in as many of the textures as have room. When room is short whatever that frame did not draw
  // leaves, and the answer is false.
  bool gather(const std::vector<Texture*>& newcomers, unsigned frame);
  bool isShared() const { return shared_; }
  // What is drawn into, and what is large enough for a call of its own, stays alone.
  bool isSharable() const;
  static constexpr int kWhite = 3;  // so many pixels of a shared page, for shapes without a picture
  static constexpr float kWhiteSpot = kWhite / 2.f;

  int width = 0, height = 0;
  Point pixel;                     // its size when the whole page counts as 1
  std::vector<Texture*> textures;  // that lie on it

 private:
  struct Place {
    Texture* texture;
    int left, top;
  };
  std::vector<Place> findPlaces(std::vector<Texture*> newcomers) const;
  void take(const Place& place);
  bool sendAway(const std::vector<Texture*>& leaving);
  void leaveFrameBuffer();
  size_t getByteCount() const { return 4 * static_cast<size_t>(width) * static_cast<size_t>(height); }

  SDL_Texture* device_ = nullptr;
  int window_ = 0;
  bool shared_ = false, target_ = false;
};
