#include "mission/LevelupMenu.h"

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"

namespace {
constexpr int kTitleText = 256;
constexpr Size kCell{154, 169};
constexpr const char* kNumbers = "fonts/numw_22x30.fnt";

Sprite* createObjectCell(const FixedObjData& object) {
  Sprite* cell = Sprite::createWithFrame("levelup_itemtable.png");
  const auto [w, h] = cell->getContentSize();
  if (Sprite* icon = IconFactory::createFixedObjectIcon(object.getNo(), 1))
    MyView::addChildNode(cell, icon, {w / 2, h / 2});
  Label* name = MyView::createSLabel(cell, object.getName(), kTextFont, 16, {0.5f, 0}, {w / 2, 8});
  fitLabel(name, {w - 12, 24});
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
  addTitle("menu_titletable_l.png", DataManager::uiText(kTitleText), 28);
  MyView::createSharedSprite(body(), "levelup_medal.png", {w / 2, h - 64});
  MyView::createNumber(body(), levelup.level, kNumbers, kCentre, {w / 2, h - 68}, false);
  addRewards(levelup);
  addUnlocked(levelup.level);
  addCloseButton();
  return true;
}

void LevelupMenu::addRewards(const LevelupNotify& levelup) {
  const auto [w, h] = body()->getContentSize();
  const bool both = levelup.gold > 0 && levelup.coupon > 0;
  if (levelup.gold > 0)
    MyView::addChildNode(body(), MyView::createNumberWithIconGold(levelup.gold, kNumbers),
                         both ? Point{1, 0.5f} : kCentre, {w / 2 - (both ? 32.0f : 0.0f), h - 130});
  if (levelup.coupon > 0)
    MyView::addChildNode(body(), MyView::createNumberWithIconCoupon(levelup.coupon, kNumbers),
                         both ? Point{0, 0.5f} : kCentre, {w / 2 + (both ? 32.0f : 0.0f), h - 130});
}

void LevelupMenu::addUnlocked(int level) {
  std::vector<int> numbers;
  DataManager::Instance().findFixedObjectNoByLevelWithoutDeleted(numbers, level);
  ListLayer* list = ListLayer::layer(this, 3, 1, kCell, {0, 0}, false, false, false);
  // Room for the edge of a fourth one, which tells that there are more.
  list->setContentSize({499, kCell.height});
  const Size window = getContentSize();
  MyView::addChildNode(this, list, {0, 0}, {window.width / 2 - 231, window.height / 2 - 168});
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
