// The graphics memory behind textures. A texture begins on a page of its own. When a frame draws several in
// turns, as a room does whose things stand before and behind each other, the renderer lets them share a page:
// from then on they go out in one call.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class Texture;
struct SDL_Texture;

class TexturePage : public Ref {
 public:
  ~TexturePage() override;
  bool init(int width, int height, int access);  // one of SDL's kinds of access
  SDL_Texture* getDevice() const;                // null when the window it was made for has gone

  // Brings the textures together: on a page where some of them lie already if it has room, else on a new one,
  // the first ones first. False when not all had room: the others stay where they are.
  static bool share(std::vector<Texture*> textures);
  // What is drawn into, and what is large enough for a call of its own, stays alone.
  bool isSharable() const;
  bool isShared() const { return shared_; }
  static constexpr int kWhite = 3;  // so many pixels of a shared page, for shapes without a picture
  static constexpr float kWhiteSpot = kWhite / 2.f;

  int width = 0, height = 0;
  Point pixel;                     // its size when the whole page counts as 1
  std::vector<Texture*> textures;  // that lie on it

  // Of a shared page, which is filled from the top in rows: the one that still takes textures.
  struct Row {
    int end = kWhite, top = 0, bottom = kWhite;
  };

 private:
  bool isWellUsed() const;
  bool take(std::vector<Texture*> newcomers);
  void leaveFrameBuffer();

  Row row_;
  SDL_Texture* device_ = nullptr;
  int window_ = 0;
  bool shared_ = false, target_ = false;
};
