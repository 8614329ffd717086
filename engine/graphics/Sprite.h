// Nodes that show pictures.
#pragma once

#include <string>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteFrame.h"
#include "engine/scene/Node.h"

class Sprite : public Node {
 public:
  static Sprite* create();                                       // no picture, size 0
  static Sprite* create(const std::string& file);                // null when it cannot be read
  static Sprite* createWithFrame(const std::string& frameName);  // null when no loaded sheet has the frame
  static Sprite* createWithFrame(SpriteFrame* frame);
  static Sprite* createWithTexture(Texture* texture);
  Sprite();
  bool init() override;
  bool initWithFile(const std::string& file);
  bool initWithFrame(const std::string& frameName);
  bool initWithFrame(SpriteFrame* frame);
  bool initWithTexture(Texture* texture);

  // The sprite takes the size of its new picture. Null or an unknown name: it shows nothing and has size 0.
  void setFrame(SpriteFrame* frame);
  void setFrame(const std::string& frameName);
  SpriteFrame* getFrame() const { return frame_; }
  Texture* getTexture() const { return frame_ ? frame_->getTexture() : nullptr; }

  void setFlippedX(bool flipped) { flippedX_ = flipped; }
  bool isFlippedX() const { return flippedX_; }

  void draw(Renderer& renderer, const Transform& world) override;

 protected:
  Ptr<SpriteFrame> frame_;
  bool flippedX_ = false;
};

// A picture cut into three equal columns and rows. All parts but the corners stretch to the content size.
class NineSlice : public Node {
 public:
  static NineSlice* create(const std::string& file);
  static NineSlice* createWithFrame(const std::string& frameName);
  NineSlice();
  bool initWithFile(const std::string& file);
  bool initWithFrame(const std::string& frameName);
  bool initWithFrame(SpriteFrame* frame);
  SpriteFrame* getFrame() const { return frame_; }
  void draw(Renderer& renderer, const Transform& world) override;

 private:
  Ptr<SpriteFrame> frame_;
};
