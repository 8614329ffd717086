#include "menu/ItemAchiveWindow.h"

#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/base/Log.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {
constexpr Size kSize{255, 98};
constexpr float kTime = 2;
}  // namespace

ItemAchiveWindow* ItemAchiveWindow::create(int itemNo) { return make<ItemAchiveWindow>(itemNo); }

bool ItemAchiveWindow::init(int itemNo) {
  setContentSize(kSize);
  MyView::createSharedSprite(this, "collectionview_title.png", {0, 1}, {8, kSize.height});
  MyView::createSharedSprite(this, "collectionview_table.png", {0, 0}, {0, 0});
  scheduleOnce(
      "close", [this](float) { removeFromParent(); }, kTime);
  const CollectionData* collection = DataManager::Instance().getCollectionDataContainsItem(itemNo);
  for (int i = 0; collection && i < collection->getRequiredItemCount(); ++i) {
    const int no = collection->getRequiredItemKind(i);
    const float x = 8 + 60.0f * static_cast<float>(i);
    Sprite* slot = MyView::createSharedSprite(this, "collectionview_itemtable.png", {0, 1}, {x, 70});
    const auto [w, h] = slot->getContentSize();
    MyView::addChildNode(this, IconFactory::createItemIcon(no, 1), {x + w / 2, 70 - h / 2});
    MyView::createNumber(this, "fonts/numy_18x26.fnt", "*%d", ItemInven::Instance().getNum(no), {0.5f, 0},
                         {x + w / 2, 70 - h + 8}, false);
  }
  return true;
}

void ItemAchiveWindow::onExit() {
  logLine("itemachiveexit");
  Node::onExit();
}
