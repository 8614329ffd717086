// The graphics memory behind one or more textures. Each change to another page costs a draw call, so the
// renderer moves textures to one shared page when a frame would take many draw calls.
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
  SDL_Texture* getDevice() const;  // null once the page's window has closed

  // Moves the newcomers to this page. If there is not room for all of them, the textures that were not drawn
  // in `frame` leave the page first, and the result is false.
  bool gather(const std::vector<Texture*>& newcomers, unsigned frame);
  bool isShared() const { return shared_; }
  bool isSharable() const;          // whether the page's texture may move to the shared page
  static constexpr int kWhite = 3;  // width of the shared page's white square, for shapes without a picture
  static constexpr float kWhiteSpot = kWhite / 2.f;

  int width = 0, height = 0;
  Point pixel;  // size of a pixel as a fraction of the page
  std::vector<Texture*> textures;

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
