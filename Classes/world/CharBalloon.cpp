#include "world/CharBalloon.h"

#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {

constexpr char kFont[] = "client_fonts/NotoSans-Regular.ttf", kPriceFont[] = "fonts/numy_18x26.fnt";
constexpr float kFontSize = 24, kFoodScale = 0.4f;
constexpr Size kMargin{26, 16};
constexpr float kFoot = 8;
constexpr Point kMiddle{0.5f, 0.5f}, kPricePlace{0, -24};

Node* createPriced(Sprite* picture, int price) {
  Node* balloon = Node::create();
  if (picture) balloon->addChild(picture);
  MyView::addChildNode(balloon, MyView::createNumberWithIcon("B", price, kPriceFont, false), kMiddle,
                       kPricePlace);
  return balloon;
}

}  // namespace

Node* CharBalloon::createText(const std::string& text) {
  Node* balloon = Node::create();
  Label* label = MyView::createSLabel(nullptr, text, kFont, kFontSize, kMiddle, {});
  const Size size{label->getContentSize().width + kMargin.width,
                  label->getContentSize().height + kMargin.height};
  balloon->setContentSize({size.width, size.height + kFoot});
  Node* bubble = NineSlice::createWithFrame("charballoon_text.png");
  if (!bubble) bubble = Node::create();
  bubble->setContentSize(size);
  MyView::addChildNode(balloon, bubble, {0.5f, 0}, {0, kFoot});
  MyView::createSharedSprite(balloon, "charballoon_foot.png", {0.5f, 0}, {});
  MyView::addChildNode(bubble, label, {size.width / 2, size.height / 2});
  return balloon;
}

Node* CharBalloon::createFood(int foodNo, int price) {
  return createPriced(IconFactory::createFoodIcon(foodNo, kFoodScale), price);
}

Node* CharBalloon::createTip(int gold) {
  return createPriced(Sprite::createWithFrame("charballoon_tip.png"), gold);
}
