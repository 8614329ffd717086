#include "ui/Gauge.h"

#include <algorithm>

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "engine/input/Input.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"

// --- ClipSprite

ClipSprite* ClipSprite::create(const char* frame) {
  Ptr<ClipSprite> sprite(new ClipSprite);
  if (!sprite->initWithFrame(frame)) sprite->init();
  sprite->clip_ = {{}, sprite->getContentSize()};
  keepForFrame(sprite);
  return sprite;
}

void ClipSprite::setValue(int64_t value, int64_t maximum) {
  setVisible(maximum >= 1);
  if (maximum < 1) return;
  auto full = static_cast<int64_t>(getContentSize().width);
  clip_.size.width = static_cast<float>(MyUtil::calcGaugeLen(full, std::max<int64_t>(value, 0), maximum));
}

void ClipSprite::visit(Renderer& renderer, const Transform& parent) {
  if (!isVisible()) return;
  renderer.pushClip(clip_, parent * getParentTransform());
  Sprite::visit(renderer, parent);
  renderer.popClip();
}

// --- ColorGauge

ColorGauge* ColorGauge::create(const ColorA& back, const ColorA& front, const Size& size) {
  Ptr<ColorGauge> gauge(new ColorGauge);
  if (!gauge->initWithWidthHeight(back, front, size)) return nullptr;
  keepForFrame(gauge);
  return gauge;
}

bool ColorGauge::initWithWidthHeight(const ColorA& back, const ColorA& front, const Size& size) {
  if (!Node::init()) return false;
  setContentSize(size);
  addLayers(back, front, size, {});
  return true;
}

void ColorGauge::addLayers(const ColorA& back, const ColorA& front, const Size& size, const Point& place) {
  back_ = ColorLayer::create(back, size.width, size.height);
  front_ = ColorLayer::create(front, size.width, size.height);
  for (ColorLayer* layer : {back_.get(), front_.get()}) {
    layer->setPosition(place);
    addChild(layer);
  }
  front_->setVisible(false);
}

void ColorGauge::setValue(int64_t value, int64_t maximum) {
  const Size& full = back_->getContentSize();
  int64_t length = maximum < 1 ? 0 : MyUtil::calcGaugeLen(static_cast<int64_t>(full.width), value, maximum);
  front_->setVisible(length > 0);
  if (length > 0) front_->setContentSize({static_cast<float>(length), full.height});
}

void ColorGauge::setFrontColor(const ColorA& color) { front_->setColor({color.r, color.g, color.b}); }

// --- MyGauge

bool MyGauge::init(const Size& size, int maximum) {
  if (!initWithColor({0, 0, 0, 0}, size.width, size.height)) return false;
  maximum_ = maximum;
  return true;
}

int MyGauge::getPercent() const {
  return maximum_ == 0 ? 0 : static_cast<int>(int64_t{value_} * 100 / maximum_);
}

MyGaugeColor* MyGaugeColor::gauge(const Size& size, int maximum, const Color& front) {
  return gaugeWithBg(size, maximum, front, {0, 0, 0});
}

MyGaugeColor* MyGaugeColor::gaugeWithBg(const Size& size, int maximum, const Color& front,
                                        const Color& back) {
  return make<MyGaugeColor>(size, maximum, front, back);
}

bool MyGaugeColor::init(const Size& size, int maximum, const Color& front, const Color& back) {
  if (!MyGauge::init(size, maximum)) return false;
  setColor(back);
  setOpacity(255);
  front_ = ColorLayer::create(front, size.width, size.height);
  front_->setVisible(false);
  addChild(front_);
  return true;
}

void MyGaugeColor::setValue(int value) {
  MyGauge::setValue(value);
  const Size& full = getContentSize();
  auto width = static_cast<int64_t>(full.width);
  if (value < getMaxValue()) width = MyUtil::calcGaugeLen(width, value, getMaxValue());
  front_->setContentSize({static_cast<float>(std::max<int64_t>(width, 1)), full.height});
  front_->setVisible(width >= 1);
}

// --- What shows during a request

MyProgressWheel* MyProgressWheel::wheel() {
  Ptr<MyProgressWheel> wheel(new MyProgressWheel);
  if (!wheel->initWithFile(DownFileUtils::Instance().getFixedFullPath("images/progresswheel.png")))
    return nullptr;
  TouchListener* touches = TouchListener::create(wheel);
  touches->began = [](Touch*) { return true; };
  Input::instance().add(touches);
  KeyListener* keys = KeyListener::create(wheel);
  keys->released = [](Key) { return true; };
  Input::instance().add(keys);
  keepForFrame(wheel);
  return wheel;
}

void MyProgressWheel::onEnter() {
  Sprite::onEnter();
  stopAllActions();
  runAction(Actions::repeatForever(Actions::rotateBy(1, 360)));
}

MyProgressBarNet* MyProgressBarNet::create() { return make<MyProgressBarNet>(); }

bool MyProgressBarNet::init() {
  if (!initWithFrame("progressbar_table.png")) return false;
  gauge_ = MyGaugeColor::gaugeWithBg({98, 8}, 100, {255, 170, 36}, {69, 53, 31});
  gauge_->setPosition(10, 8);
  addChild(gauge_);
  percent_ = MyView::createSLabel(this, "0%", kTextFont, 18, kCentre, {59, 25});
  return percent_;
}

void MyProgressBarNet::setValue(float value, float maximum) {
  int percent = value >= maximum ? 100 : static_cast<int>(std::clamp(value * 100 / maximum, 0.0f, 100.0f));
  percent_->setString(std::to_string(percent) + "%");
  gauge_->setValue(percent);
}
