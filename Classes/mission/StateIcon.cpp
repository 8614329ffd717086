#include "mission/StateIcon.h"

#include "ui/MyView.h"

bool StateIcon::init(const std::vector<const char*>& pictures, const ItemCallback& touched) {
  Menu* menu = Menu::create();
  addChild(menu);
  for (const char* picture : pictures) {
    MenuItem* item = MyView::createMenuItem({.normal = picture, .selected = picture}, touched);
    item->setScale(0.9f);
    menu->addChild(item);
    items_.emplace_back(item);
  }
  show(0);
  return true;
}

void StateIcon::show(int picture) {
  setVisible(true);
  for (int i = 0; i < static_cast<int>(items_.size()); ++i) items_[i]->setVisible(i == picture);
}
