#include "gamecenter/widgets/GCFrame.h"

#include "engine/graphics/Sprite.h"
#include "engine/scene/Action.h"
#include "ui/NodeHelpers.h"

std::optional<Point> AddFrame(Node* page, const std::string& name, const Point& place, float height) {
  constexpr float kButtonDrop = 8.5f;  // below the middle of the bottom cap
  Sprite* parts[3];
  for (int i = 0; i < 3; ++i) {
    parts[i] = Sprite::createWithFrame(name + "_0" + std::to_string(i) + ".png");
    if (!parts[i]) return std::nullopt;
  }
  auto [top, middle, bottom] = parts;
  middle->setPosition(place);
  FitSprite(middle, middle->getContentSize().width, height);
  AlignBot(top, middle, -2);
  AlignTop(bottom, middle, 2);
  for (Sprite* part : {middle, top, bottom}) page->addChild(part);
  return bottom->getPosition() - Point{0, kButtonDrop};
}

Menu* AddMenu(Node* page, const std::vector<MenuItem*>& items, const Point& place, float gap) {
  Menu* menu = Menu::create(items);
  if (items.size() > 1) menu->alignHorizontally(gap);
  menu->setPosition(place);
  page->addChild(menu);
  return menu;
}

bool CloseOnBack(Layer* page, Key key, const ItemCallback& close) {
  if (key != Key::Back) return false;
  page->setKeypadEnabled(false);
  page->runAction(Actions::call(close));
  return true;
}
