#include "mission/RewardIcons.h"

#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

void RewardIcons::add(const char* picture, int64_t amount) {
  Sprite* icon = amount > 0 ? Sprite::createWithFrame(picture) : nullptr;
  if (!icon) return;
  MyView::createNumber(icon, amount, "fonts/numw_22x30.fnt", {0.5f, 1},
                       {icon->getContentSize().width / 2, -4}, true);
  icons_.emplace_back(icon);
}

void RewardIcons::addObject(int objectNo) {
  Sprite* icon = objectNo > 0 ? IconFactory::createFixedObjectIcon(objectNo, 1) : nullptr;
  if (icon) icons_.emplace_back(icon);
}

void RewardIcons::placeOn(Node* table, float y) const {
  constexpr float kStep = 160;
  addRow(table, {icons_.begin(), icons_.end()}, {table->getContentSize().width / 2, y}, kStep);
}
