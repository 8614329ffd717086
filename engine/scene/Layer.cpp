/*
 * Turns touches and keys into virtual calls on a node. Switching input on builds a listener whose
 * callbacks lead to the layer's handlers, and registers it with Input; switching it off takes the
 * listener out again. The listener pointer is itself the on/off state, so no flag can disagree
 * with it. Touch mode and swallowing are stored apart from the listener and can be set before or
 * after touches are enabled. ColorLayer adds a filled rectangle, drawn from the node's size,
 * colour and opacity.
 */
#include "engine/scene/Layer.h"

#include "engine/graphics/Renderer.h"
#include "engine/scene/Director.h"

Layer* Layer::create() { return make<Layer>(); }

Layer::Layer() {
  setAnchorPoint(0.5f, 0.5f);
  setPlacedByCorner(true);
}

Layer::~Layer() {
  // The callbacks hold a bare `this`, so both listeners must leave Input before the layer is gone.
  setTouchEnabled(false);
  setKeypadEnabled(false);
}

bool Layer::init() {
  setContentSize(Director::instance().getWinSize());
  return true;
}

void Layer::setTouchEnabled(bool enabled) {
  if (enabled == isTouchEnabled()) return;
  if (enabled) return listen();
  // The member is emptied before Input is called, so the layer already counts as disabled there,
  // while the local Ptr keeps the listener alive.
  const Ptr<TouchListener> listener = std::exchange(touchListener_, nullptr);
  Input::instance().remove(listener);
}

bool Layer::isTouchEnabled() const { return touchListener_; }

void Layer::setTouchMode(TouchMode mode) {
  if (touchMode_ == mode) return;
  touchMode_ = mode;
  // The mode decides which callbacks a listener gets, so a live one must be rebuilt. With touches
  // off, storing the mode is enough, since listen() reads it later.
  if (!isTouchEnabled()) return;
  setTouchEnabled(false);
  setTouchEnabled(true);
}

void Layer::setSwallowsTouches(bool swallows) {
  swallows_ = swallows;
  if (touchListener_) touchListener_->swallows = swallows;
}

void Layer::listen() {
  touchListener_ = TouchListener::create(this);
  touchListener_->swallows = swallows_;
  if (touchMode_ == TouchMode::OneByOne) {
    touchListener_->began = [this](Touch* touch) { return onTouchBegan(touch); };
    touchListener_->moved = [this](Touch* touch) { onTouchMoved(touch); };
    touchListener_->ended = [this](Touch* touch) { onTouchEnded(touch); };
    touchListener_->cancelled = [this](Touch* touch) { onTouchCancelled(touch); };
  } else {
    using Touches = std::vector<Touch*>;
    touchListener_->allBegan = [this](const Touches& touches) { onTouchesBegan(touches); };
    touchListener_->allMoved = [this](const Touches& touches) { onTouchesMoved(touches); };
    touchListener_->allEnded = [this](const Touches& touches) { onTouchesEnded(touches); };
    touchListener_->allCancelled = [this](const Touches& touches) { onTouchesCancelled(touches); };
  }
  // Registered last, when the callbacks and the swallowing are set.
  Input::instance().add(touchListener_);
}

void Layer::setKeypadEnabled(bool enabled) {
  if (enabled == isKeypadEnabled()) return;
  if (!enabled) {
    const Ptr<KeyListener> listener = std::exchange(keyListener_, nullptr);
    return Input::instance().remove(listener);
  }
  keyListener_ = KeyListener::create(this);
  keyListener_->released = [this](Key key) { return onKeyReleased(key); };
  Input::instance().add(keyListener_);
}

bool Layer::isKeypadEnabled() const { return keyListener_; }

bool Layer::onTouchBegan(Touch*) { return true; }
void Layer::onTouchMoved(Touch*) {}
void Layer::onTouchEnded(Touch*) {}
void Layer::onTouchCancelled(Touch*) {}
void Layer::onTouchesBegan(const std::vector<Touch*>&) {}
void Layer::onTouchesMoved(const std::vector<Touch*>&) {}
void Layer::onTouchesEnded(const std::vector<Touch*>&) {}
void Layer::onTouchesCancelled(const std::vector<Touch*>&) {}
bool Layer::onKeyReleased(Key) { return false; }

ColorLayer* ColorLayer::create(const ColorA& color) {
  const Size window = Director::instance().getWinSize();
  return create(color, window.width, window.height);
}

ColorLayer* ColorLayer::create(const ColorA& color, float width, float height) {
  const Ptr<ColorLayer> layer = new ColorLayer;
  // On failure the local Ptr lets the layer go. On success keepForFrame holds it until the caller
  // can add it to a parent.
  if (!layer->initWithColor(color, width, height)) return nullptr;
  keepForFrame(layer);
  return layer;
}

bool ColorLayer::init() { return initWithColor({0, 0, 0, 0}); }

bool ColorLayer::initWithColor(const ColorA& color) {
  const Size window = Director::instance().getWinSize();
  return initWithColor(color, window.width, window.height);
}

bool ColorLayer::initWithColor(const ColorA& color, float width, float height) {
  // The qualified call matters: a plain init() would come back to ColorLayer::init and recurse
  // without end.
  if (!Layer::init()) return false;
  setContentSize({width, height});
  setColor({color.r, color.g, color.b});
  setOpacity(color.a);
  return true;
}

void ColorLayer::draw(Renderer& renderer, const Transform& world) {
  if (getOpacity() > 0) renderer.rect({{}, getContentSize()}, world, {getColor(), getOpacity()});
}
