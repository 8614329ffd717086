#include "mission/RewardIcons.h"

#include "minigame/MiniGameNote.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

constexpr float kStep = 160;

void RewardIcons::add(const char* picture, int64_t amount) {
  Sprite* icon = amount > 0 ? Sprite::createWithFrame(picture) : nullptr;
  if (!icon) return;
  MyView::createNumber(icon, amount, "fonts/numw_22x30.fnt", {0.5f, 1},
                       {icon->getContentSize().width / 2, -4}, true);
  icons_.emplace_back(icon);
}

void RewardIcons::addObject(int objectNo) {
  Sprite* icon = objectNo > 0 ? IconFactory::createFixedObjectIcon(objectNo, 1) : nullptr;
  if (!icon) return;
  addLine(icon, {.text = prizeText({Prize::kObject, 1, objectNo}),
                 .size = 16,
                 .anchor = {0.5f, 1},
                 .position = {icon->getContentSize().width / 2, 0},
                 .room = {kStep - 4, 44},
                 .wraps = true});
  icons_.emplace_back(icon);
}

void RewardIcons::placeOn(Node* table, float y) const {
  addRow(table, {icons_.begin(), icons_.end()}, {table->getContentSize().width / 2, y}, kStep);
}
