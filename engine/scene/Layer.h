// Layers are screen-sized by default, placed by their lower left corner, scale about their middle, and can
// hear touches and keys through their own handlers.
#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Node.h"

enum class TouchMode { OneByOne, AllAtOnce };

class Layer : public Node {
 public:
  static Layer* create();
  Layer();
  ~Layer() override;
  bool init() override;  // takes the window's size

  // Touches and keys can be switched on and off at any time, also in `init` and within an event. A layer that
  // is switched off during a touch gets onTouchCancelled.
  void setTouchEnabled(bool enabled);
  bool isTouchEnabled() const;
  void setTouchMode(TouchMode mode);       // one by one unless set
  void setSwallowsTouches(bool swallows);  // no listener below gets a taken touch; true unless set
  void setKeypadEnabled(bool enabled);
  bool isKeypadEnabled() const;

  // For TouchMode::OneByOne. onTouchBegan returns whether the layer takes the touch; the others are called
  // only for taken touches.
  virtual bool onTouchBegan(Touch* touch);
  virtual void onTouchMoved(Touch* touch);
  virtual void onTouchEnded(Touch* touch);
  virtual void onTouchCancelled(Touch* touch);
  // For TouchMode::AllAtOnce. Touches that a one-by-one listener has swallowed are left out.
  virtual void onTouchesBegan(const std::vector<Touch*>& touches);
  virtual void onTouchesMoved(const std::vector<Touch*>& touches);
  virtual void onTouchesEnded(const std::vector<Touch*>& touches);
  virtual void onTouchesCancelled(const std::vector<Touch*>& touches);
  // Returns true to take the press: then no listener below gets it.
  virtual bool onKeyReleased(Key key);

 private:
  void listen();
  Ptr<TouchListener> touchListener_;
  Ptr<KeyListener> keyListener_;
  TouchMode touchMode_ = TouchMode::OneByOne;
  bool swallows_ = true;
};

// Fills its content size with one colour. Takes no touches by itself.
class ColorLayer : public Layer {
 public:
  static ColorLayer* create(const ColorA& color);
  static ColorLayer* create(const ColorA& color, float width, float height);
  bool init() override;  // transparent black, the window's size
  bool initWithColor(const ColorA& color);
  bool initWithColor(const ColorA& color, float width, float height);
  void draw(Renderer& renderer, const Transform& world) override;
};
