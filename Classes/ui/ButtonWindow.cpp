#include "ui/ButtonWindow.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "core/SoundManager.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

// Lets a window grow from half its size to its full size. If something stops the growing early, the window
// gets its full size at once.
static void grow(Node* body) {
  const float size = body->getScale();
  const std::shared_ptr<void> whole(nullptr, [size, body = WeakPtr(body)](void*) {
    if (body) body->setScale(size);
  });
  body->setScale(size / 2);
  body->runAction(Actions::sequence({Actions::scaleTo(0.05f, size), Actions::call([whole](Node*) {})}));
}

bool ButtonWindow::init(const char* picture, uint8_t dimming, const Point& offset) {
  Sprite* body = Sprite::createWithFrame(picture);
  if (body) readPictureFromRight(body);
  return init(static_cast<Node*>(body), dimming, offset);
}

bool ButtonWindow::init(Node* body, uint8_t dimming, const Point& offset) {
  if (!BaseLayer::init() || !body) return false;
  setOpacity(dimming);
  body_ = body;
  const Size window = getContentSize();
  body_->setPosition(window.width / 2 + offset.x, window.height / 2 + offset.y);
  addChild(body_);
  buttons_ = Menu::create();
  body_->addChild(buttons_, 1);
  addControl(buttons_);
  return true;
}

void ButtonWindow::onEnter() {
  BaseLayer::onEnter();
  selected_ = kBackKey;
  if (body_) grow(body_);
  ctrBtn(true);
}

bool ButtonWindow::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  end(kBackKey);
  return true;
}

void ButtonWindow::onTouchEnded(Touch* touch) {
  const bool swipes = body_->containsWorldPoint(touch->getStartLocation());
  if (!swipes && !body_->containsWorldPoint(touch->getLocation())) end(kBackKey);
}

Label* ButtonWindow::addTitle(const char* plate, const std::string& text) {
  constexpr float kFontSize = 22;
  const auto [w, h] = body_->getContentSize();
  Sprite* ribbon = MyView::createSharedSprite(body_, plate, {w / 2, h});
  if (!ribbon) return nullptr;
  const Size room = ribbon->getContentSize();
  Label* title =
      MyView::createSLabel(ribbon, text, kCaptionFont, kFontSize, {0.5f, 0.5f},
                           {room.width / 2, room.height / 2 + 2}, {room.width * 0.75f, room.height});
  title->setTextColor(kTitleColor);
  title->enableOutline(kInk, 2);
  return title;
}

MenuItem* ButtonWindow::addButton(MenuItem* item, const Point& position, int tag, const Point& anchor) {
  if (!item) return nullptr;
  item->setCallback({this, &ButtonWindow::menuCallback});
  item->setAnchorPoint(anchor);
  item->setPosition(position);
  buttons_->addChild(item, 0, tag);
  return item;
}

MenuItem* ButtonWindow::addCloseButton() {
  const Size size = body_->getContentSize();
  const float edge = getContentSize().width - body_->getPosition().x + size.width / 2;
  return addButton(MyView::createMenuItem(kCloseLook), {std::min(size.width + 29, edge), size.height + 24},
                   kClose, {1, 1});
}

ToggleItem* ButtonWindow::addCheckBox(const std::string& text, float fontSize, float y, int tag) {
  constexpr float kBox = 40, kGap = 6;
  const float width = body_->getContentSize().width;
  Label* label = MyView::createSLabel(nullptr, text, kTextFont, fontSize, {}, {}, {width - 140, 40});
  const float left = (width - kBox - kGap - label->getContentSize().width) / 2;
  ToggleItem* box = MyView::createCheckBox(nullptr);
  addButton(box, {left, y}, tag, {0, 0.5f});
  MenuItem* words = MenuItem::create(label, nullptr, nullptr, [box](Node*) { box->activate(); });
  MyView::addChildNode(buttons_, words, {0, 0.5f}, {left + kBox + kGap, y});
  return box;
}

void ButtonWindow::end(int tag) {
  selected_ = tag;
  returnBack(this);
}

void ButtonWindow::showLate(int sound) {
  constexpr float kDelay = 0.2f;
  setVisible(false);
  if (body_) body_->stopAllActions();  // the window grows when it shows
  scheduleOnce(
      "show",
      [=, this](float) {
        setVisible(true);
        Input::instance().noteChange();
        if (body_) grow(body_);
        SoundManager::Instance().playSound(sound, false);
      },
      kDelay);
}
