#include "scene/GameMenu.h"

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "scene/HudButtons.h"
#include "ui/MyView.h"

namespace {

constexpr float kMargin = 4, kMainWidth = 84;

struct SubButton {
  GameMenu::Kind kind;
  int text;
};
constexpr SubButton kSubButtons[] = {
    {GameMenu::kMarket, 80}, {GameMenu::kMove, 79},    {GameMenu::kCollections, 78},
    {GameMenu::kAwards, 77}, {GameMenu::kOptions, 76},
};

}  // namespace

GameMenu* GameMenu::create(const ItemCallback& pressed) { return make<GameMenu>(pressed); }

bool GameMenu::init(const ItemCallback& pressed) {
  if (!Layer::init()) return false;
  main_ = MyView::createMenuItem({.normal = "btn_menu.png",
                                  .text = DataManager::uiText(75),
                                  .box = kRoundCaptionBox,
                                  .label = kRoundCaption,
                                  .tag = kMain},
                                 pressed);
  if (!main_) return false;
  const Size size = main_->getContentSize();
  main_->setPosition(getContentSize().width - kMargin - size.width / 2, size.height / 2 + kMargin);
  addChild(Menu::create({main_}), 1);
  createSubMenu(pressed);
  return true;
}

void GameMenu::createSubMenu(const ItemCallback& pressed) {
  subMenu_ = Menu::create();
  float edge = getContentSize().width - kMainWidth - kMargin;
  std::vector<MenuItem*> row;
  for (const auto& [kind, text] : kSubButtons) {
    const std::string picture = MyUtil::createName("btn_menusub_%d.png", kind - 1);
    auto face = [&] {
      LabelSprite* sprite =
          LabelSprite::createWithSpriteFrameName(picture.c_str(), DataManager::uiText(text),
                                                 LabelTypeManager::Instance()->labelType12, false, {68, 20});
      if (!sprite) return sprite;
      sprite->setLabelPosition({sprite->getContentSize().width / 2, 13});
      sprite->setFontFillColor({255, 255, 255});
      return sprite;
    };
    MenuItem* item = MenuItem::create(face(), face(), nullptr, pressed);
    const Size size = item->getContentSize();
    const Point rest{edge - size.width / 2, size.height / 2 + kMargin};
    item->setTag(kind);
    item->setPosition(rest);
    subMenu_->addChild(item);
    row.push_back(item);
    buttons_.push_back({item, rest});
    edge -= size.width + kMargin;
  }
  MyView::levelCaptions(row);
  subMenu_->setVisible(false);
  addChild(subMenu_);
}

void GameMenu::openSubMenu() {
  // The shop's large pictures are unpacked while the player reaches for its button.
  for (const char* sheet : {"images/marketmenu.plist", "images/menushare.plist", "images/share.plist"})
    SpriteFrameCache::instance().prepare(DownFileUtils::Instance().getFixedFullPath(sheet));
  subMenu_->setVisible(true);
  float delay = 0;
  for (const Button& button : buttons_) {
    button.item->stopAllActions();
    button.item->setScale(1);
    button.item->setPosition(main_->getPositionX(), button.rest.y);
    button.item->runAction(Actions::sequence({Actions::delay(delay), Actions::moveTo(0.2f, button.rest),
                                              Actions::scaleTo(0.04f, 1.2f), Actions::scaleTo(0.1f, 1)}));
    delay += 0.04f;
  }
  SoundManager::Instance().playSound(SoundManager::kMenuOpen, false);
}

void GameMenu::closeSubMenu() { subMenu_->setVisible(false); }
bool GameMenu::isSubMenuOpen() const { return subMenu_->isVisible(); }

void GameMenu::onExit() {
  logLine("gamemenuexit");
  closeSubMenu();
  Layer::onExit();
}
