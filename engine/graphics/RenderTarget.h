// A picture that nodes are drawn into. Works at any time, also within a touch callback, and leaves the
// running frame untouched.
//
//   RenderTarget* photo = RenderTarget::create(200, 150);
//   photo->begin();             // transparent
//   photo->draw(kitchen);       // as it stands in its parent
//   photo->end();
//   album->addChild(photo);     // or only its picture: photo->getSprite()
//
// The node itself has no size. Its sprite shows the picture, with the lower left corner at the node's origin;
// the sprite's anchor can be changed.
#pragma once

#include "engine/graphics/Sprite.h"

class RenderTarget : public Node {
 public:
  static RenderTarget* create(int width, int height);  // points
  bool init(int width, int height);

  void begin(const ColorA& clear = {0, 0, 0, 0});
  // Draws the subtree as if the target were its parent, at `place`.
  void draw(Node* node, const Transform& place = {});
  ColorA readPixel(const Point& point);  // between begin and end, or after
  void end();                            // completes the drawing
  Sprite* getSprite() const { return sprite_; }

 private:
  Size points_;
  Ptr<Texture> texture_;
  Ptr<Sprite> sprite_;
  bool drawing_ = false;
};

// Whether the node's own drawing leaves a pixel that is not transparent at the world point. Children do not
// count.
bool hitsPixel(Node* node, const Point& world);
