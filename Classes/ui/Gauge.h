// Gauges, which show a value as a part of its maximum, and a wheel that spins during a request to the game
// server.
#pragma once

#include <cstdint>

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Layer.h"

// A picture that is used as a gauge: only its left part is shown, up to the value.
class ClipSprite : public Sprite {
 public:
  static ClipSprite* create(const char* frame);
  virtual const Rect& getClipRect() const { return clip_; }
  void setValue(int64_t value, int64_t maximum);
  void visit(Renderer& renderer, const Transform& parent) override;

 private:
  Rect clip_;
};

// A bar in the colour `back`. The part up to the value has the colour `front`.
class ColorGauge : public Node {
 public:
  static ColorGauge* create(const ColorA& back, const ColorA& front, const Size& size);
  bool initWithWidthHeight(const ColorA& back, const ColorA& front, const Size& size);
  void setValue(int64_t value, int64_t maximum);
  void setFrontColor(const ColorA& color);

 private:
  void addLayers(const ColorA& back, const ColorA& front, const Size& size, const Point& place);
  Ptr<ColorLayer> back_, front_;
};

class MyGauge : public ColorLayer {
 public:
  using ColorLayer::init;
  bool init(const Size& size, int maximum);
  virtual int getMaxValue() const { return maximum_; }
  virtual int getValue() const { return value_; }
  virtual void setValue(int value) { value_ = value; }
  int getPercent() const;

 private:
  int maximum_ = 0, value_ = 0;
};

class MyGaugeColor : public MyGauge {
 public:
  static MyGaugeColor* gauge(const Size& size, int maximum, const Color& front);  // on a black background
  static MyGaugeColor* gaugeWithBg(const Size& size, int maximum, const Color& front, const Color& back);
  bool init(const Size& size, int maximum, const Color& front, const Color& back);
  void setValue(int value) override;

 private:
  Ptr<ColorLayer> front_;
};

// Spins during a request to the game server, and keeps touches and keys from the nodes below.
class MyProgressWheel : public Sprite {
 public:
  static MyProgressWheel* wheel();
  void onEnter() override;
};

// A bar with a percentage. It shows above a placed object during a request about the object.
class MyProgressBarNet : public Sprite {
 public:
  static MyProgressBarNet* create();
  bool init() override;
  void setValue(float value, float maximum);

 private:
  Ptr<MyGaugeColor> gauge_;
  Ptr<Label> percent_;
};
