// The menu button at the lower right. When it is pressed, more buttons slide out of it.
#pragma once

#include <vector>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

class GameMenu : public Layer {
 public:
  // kShare opens the share page. The menu has no button for it yet.
  enum Kind { kMain = 0, kShare, kOptions = 3, kAwards, kCollections, kMove, kMarket };
  // `pressed` is called with the pressed button, whose tag is a Kind.
  static GameMenu* create(const ItemCallback& pressed);
  using Layer::init;
  bool init(const ItemCallback& pressed);

  void openSubMenu();
  void closeSubMenu();
  bool isSubMenuOpen() const;

  void onExit() override;

 private:
  void createSubMenu(const ItemCallback& pressed);
  Ptr<MenuItem> main_;
  Ptr<Menu> subMenu_;
  struct Button {
    Ptr<MenuItem> item;
    Point rest;
  };
  std::vector<Button> buttons_;
};
