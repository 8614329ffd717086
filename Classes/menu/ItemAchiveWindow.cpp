#include "menu/ItemAchiveWindow.h"

#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/base/Log.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {
constexpr Size kSize{255, 114};
constexpr float kTime = 2, kTop = 82;  // the upper edge of the cards
}  // namespace

ItemAchiveWindow* ItemAchiveWindow::create(int itemNo) { return make<ItemAchiveWindow>(itemNo); }

bool ItemAchiveWindow::init(int itemNo) {
  setContentSize(kSize);
  schedule("close", [this, left = kTime](float elapsed) mutable {
    if (Game* game = Game::getInstance(); game && !game->isControlEnabled()) return;
    if ((left -= elapsed) <= 0) removeFromParent();
  });
  const CollectionData* collection = DataManager::Instance().getCollectionDataContainsItem(itemNo);
  const ItemData* item = DataManager::Instance().getItemData(itemNo);
  const std::string title = collection ? collection->getName() : item ? item->getName() : "";
  Sprite* ribbon = MyView::createSharedSprite(this, "collectionview_title.png", {0.5f, 1},
                                              {kSize.width / 2, kSize.height});
  Label* label = MyView::createSLabel(ribbon, title, kCaptionFont, 15, kCentre, {85, 16}, {126, 24});
  label->setTextColor(kTitleColor);
  label->enableOutline(kInk, 2);
  MyView::createSharedSprite(this, "collectionview_table.png", {0, 0}, {0, 0});
  const int count = collection ? collection->getRequiredItemCount() : 1;
  for (int i = 0; i < count; ++i) addItem(collection ? collection->getRequiredItemKind(i) : itemNo, i);
  return true;
}

void ItemAchiveWindow::addItem(int no, int place) {
  const float x = 9.5f + 60 * static_cast<float>(place);
  Sprite* slot = MyView::createSharedSprite(this, "collectionview_itemtable.png", {0, 1}, {x, kTop});
  const auto [w, h] = slot->getContentSize();
  MyView::addChildNode(this, IconFactory::createItemIcon(no, 0.8f), {x + w / 2, kTop - 28});
  BitmapLabel* count =
      MyView::createNumberWithIconMulti(ItemInven::Instance().getNum(no), "fonts/numw_14x18.fnt");
  MyView::fitNumber(count, w);
  MyView::addChildNode(this, count, {0.5f, 0}, {x + w / 2, kTop - h + 4});
}

void ItemAchiveWindow::onExit() {
  logLine("itemachiveexit");
  Node::onExit();
}
