#include "world/Balloon.h"

#include "core/DownFileUtils.h"
#include "engine/input/Input.h"
#include "ui/MyView.h"
#include "ui/UserPhoto.h"

namespace {
constexpr Point kMiddle{0.5f, 0.5f};
std::string font(const char* name) {
  return DownFileUtils::Instance().getFluidFullPath(std::string("fonts/") + name + ".fnt");
}
}  // namespace

Balloon* Balloon::create(const char* picture) {
  auto* balloon = make<Balloon>();
  balloon->setFrame(picture);
  balloon->setAnchorPoint(0.5f, 0);
  return balloon;
}

Balloon* Balloon::createCount(const char* picture) {
  Balloon* balloon = create(picture);
  const Size& size = balloon->getContentSize();
  balloon->addNumber("numw_14x18", {size.width / 2, size.height - 12});
  return balloon;
}

Balloon* Balloon::createAvatar(const std::string& userId) {
  Balloon* balloon = create("balloon_avatar.png");
  const Size& size = balloon->getContentSize();
  MyView::addChildNode(balloon, UserPhoto::create(userId, {size.width - 12, size.height - 26}), {0.5f, 0},
                       {size.width / 2, 21});
  return balloon;
}

Balloon* Balloon::createOutput(Sprite* icon, int count, int bonus) {
  Balloon* balloon = create("balloon_circle.png");
  const Size& size = balloon->getContentSize();
  if (icon) MyView::addChildNode(balloon, icon, {size.width / 2, size.height - 23});
  balloon->addNumber("numwb_14x18", {size.width / 2, size.height - 42});
  balloon->setNum(count);
  if (bonus < 1) return balloon;
  Sprite* badge =
      MyView::createSharedSprite(balloon, "balloon_suboutput.png", {0, 1}, {-22, size.height + 18});
  if (!badge) return balloon;
  MyView::addChildNode(badge, MyView::createNumberWithIconPlus(bonus, font("numb_10x14")),
                       {badge->getContentSize().width / 2, badge->getContentSize().height / 2});
  return balloon;
}

void Balloon::addNumber(const std::string& name, const Point& place) {
  number_ = MyView::createNumber(this, 0, font(name.c_str()), kMiddle, place, false);
}

void Balloon::setNum(int number) {
  if (number_) MyView::updateNumber(number_, number, false);
}

bool Balloon::containsTouch(Touch* touch) const {
  return isShown() && containsWorldPoint(touch->getLocation());
}
