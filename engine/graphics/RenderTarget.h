// Draws nodes into a picture instead of the window.
//
//   RenderTarget* photo = RenderTarget::create(200, 150);
//   photo->begin();  // clears the picture: it is transparent now
//   photo->draw(kitchen);
//   photo->end();
//   album->addChild(photo);
//
// The picture's lower left corner is at the target's position. The target itself has size 0.
#pragma once

#include "engine/graphics/Sprite.h"

class RenderTarget : public Node {
 public:
  static RenderTarget* create(int width, int height);  // points
  bool init(int width, int height);

  void begin(const ColorA& clear = {0, 0, 0, 0});
  // Draws the node with its children, as if the target were the node's parent.
  void draw(Node* node, const Transform& place = {});
  ColorA readPixel(const Point& point);
  void end();
  Sprite* getSprite() const { return sprite_; }

 private:
  Size points_;
  Ptr<Texture> texture_;
  Ptr<Sprite> sprite_;
  bool drawing_ = false;
};

// Whether the node, without its children, covers the world point. Fully transparent pixels do not count.
bool hitsPixel(Node* node, const Point& world);
