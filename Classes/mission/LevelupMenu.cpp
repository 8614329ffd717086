#include "mission/LevelupMenu.h"

#include <algorithm>

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"

namespace {
constexpr int kTitleText = 256;
constexpr Size kCell{154, 161};
constexpr const char* kNumbers = "fonts/numw_22x30.fnt";

Sprite* createObjectCell(const FixedObjData& object) {
  Sprite* cell = Sprite::createWithFrame("levelup_itemtable.png");
  const auto [w, h] = cell->getContentSize();
  if (Sprite* icon = IconFactory::createFixedObjectIcon(object.getNo(), 1))
    MyView::addChildNode(cell, icon, {w / 2, h / 2 + 6});
  MyView::createSLabel(cell, object.getName(), kTextFont, 16, {0.5f, 0}, {w / 2, 8}, {w - 16, 24});
  MyView::createSharedSprite(cell, "levelup_mark_new.png", {0, 1}, {0, h});
  return cell;
}

}  // namespace

LevelupMenu* LevelupMenu::create(const LevelupNotify& levelup) { return make<LevelupMenu>(levelup); }

bool LevelupMenu::init(const LevelupNotify& levelup) {
  if (!ButtonWindow::init(createShiningTable("levelup_table.png", "levelup_table2.png", "levelup_ani"),
                          kHalfDim, {0, -12}))
    return false;
  const auto [w, h] = body()->getContentSize();
  addTitle("popup_labeltable.png", DataManager::uiText(kTitleText));
  MyView::createSharedSprite(body(), "levelup_medal.png", {w / 2, h - 83});
  MyView::createNumber(body(), levelup.level, kNumbers, kCentre, {w / 2, h - 87}, false);
  std::vector<int> unlocked;
  DataManager::Instance().findFixedObjectNoByLevelWithoutDeleted(unlocked, levelup.level);
  if (unlocked.empty()) {
    addBonusIcons(body(), levelup.gold, levelup.coupon, {w / 2, 121});
  } else {
    addRewards(levelup);
    addUnlocked(unlocked);
  }
  addCloseButton();
  return true;
}

void LevelupMenu::addRewards(const LevelupNotify& levelup) {
  std::vector<Node*> rewards;
  if (levelup.gold > 0) rewards.push_back(MyView::createNumberWithIconGold(levelup.gold, kNumbers));
  if (levelup.coupon > 0) rewards.push_back(MyView::createNumberWithIconCoupon(levelup.coupon, kNumbers));
  const auto [w, h] = body()->getContentSize();
  addAmounts(body(), rewards, {w / 2, h - 154});
}

void LevelupMenu::addUnlocked(const std::vector<int>& numbers) {
  ListLayer* list = ListLayer::layer(this, 3, 1, kCell, {0, 0}, false, false, false);
  // A long row goes on behind the window's edge, which tells that there are more.
  constexpr float kLeft = 257, kRight = 269;  // the edges of a long row, counted from the window's middle
  const float row = kCell.width * static_cast<float>(numbers.size()) - 4;
  list->setContentSize({std::min(row, kLeft + kRight), kCell.height});
  const Size window = getContentSize();
  MyView::addChildNode(this, list, {0, 0},
                       {window.width / 2 - std::min(row / 2, kLeft), window.height / 2 - 175});
  for (int no : numbers) {
    if (const FixedObjData* object = DataManager::Instance().getFixedObjData(no))
      list->addListItem(createObjectCell(*object), {0, 1}, Node::kNoTag, false);
  }
  list->refresh();
}

void LevelupMenu::onEnter() {
  ButtonWindow::onEnter();
  showLate(SoundManager::kLevelUp);
}

void LevelupMenu::menuCallback(MenuItem* item) {
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::menuCallback(item);
}

void LevelupMenu::onExit() {
  logLine("levelupexit");
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::onExit();
}
