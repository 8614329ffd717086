// A layer is a node with handlers for touches and keys, by default as large as the scene. Its position is the
// place of its lower left corner, but it scales around its middle.
#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Node.h"

enum class TouchMode { OneByOne, AllAtOnce };

class Layer : public Node {
 public:
  static Layer* create();
  Layer();
  ~Layer() override;
  bool init() override;

  void setTouchEnabled(bool enabled);  // off in a new layer
  bool isTouchEnabled() const;
  void setTouchMode(TouchMode mode);  // OneByOne unless set
  // With false, touches that the layer takes reach the listeners behind it, too.
  void setSwallowsTouches(bool swallows);
  void setKeypadEnabled(bool enabled);  // off in a new layer
  bool isKeypadEnabled() const;

  // For TouchMode::OneByOne. Return true from onTouchBegan to get the touch's later events.
  virtual bool onTouchBegan(Touch* touch);
  virtual void onTouchMoved(Touch* touch);
  virtual void onTouchEnded(Touch* touch);
  virtual void onTouchCancelled(Touch* touch);
  // For TouchMode::AllAtOnce.
  virtual void onTouchesBegan(const std::vector<Touch*>& touches);
  virtual void onTouchesMoved(const std::vector<Touch*>& touches);
  virtual void onTouchesEnded(const std::vector<Touch*>& touches);
  virtual void onTouchesCancelled(const std::vector<Touch*>& touches);
  // Return true to keep the key from the listeners behind this layer.
  virtual bool onKeyReleased(Key key);

 private:
  void listen();
  Ptr<TouchListener> touchListener_;
  Ptr<KeyListener> keyListener_;
  TouchMode touchMode_ = TouchMode::OneByOne;
  bool swallows_ = true;
};

// A layer filled with one colour.
class ColorLayer : public Layer {
 public:
  static ColorLayer* create(const ColorA& color);
  static ColorLayer* create(const ColorA& color, float width, float height);
  bool init() override;  // transparent black, as large as the scene
  bool initWithColor(const ColorA& color);
  bool initWithColor(const ColorA& color, float width, float height);
  void draw(Renderer& renderer, const Transform& world) override;
};
