#include "gamecenter/widgets/GCBalloon.h"

#include <algorithm>

#include "engine/graphics/Sprite.h"
#include "gamecenter/widgets/GCPage.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kTextWidth = 430, kTail = 14, kRim = 16;
constexpr float kHeading = 40, kButtons = 46, kAir = 14;  // heights above and below the text
}  // namespace

GCBalloon::GCBalloon(Node* row, const std::string& words, bool tailLeft, float x, Lines lines) {
  Label* label = PlayersText(words, kTextWidth);
  const float over = lines & kAbove ? kHeading : kAir, under = lines & kBelow ? kButtons : kAir;
  size.height = over + label->getContentSize().height + under;
  Sprite* parts[3];
  for (int i : {1, 2, 0}) {
    parts[i] = AddSprite(row, "gc_baloon_visitors_0" + std::to_string(i) + ".png", {x, 0});
    if (!parts[i]) return;
    parts[i]->setFlippedX(tailLeft != Node::mirrored());
  }
  auto [above, middle, below] = parts;
  size.width = middle->getContentSize().width;
  const float end = above->getContentSize().height;
  above->setPositionY((size.height - end) / 2);
  below->setPositionY((end - size.height) / 2);
  FitSprite(middle, size.width, std::max(1.0f, size.height - 2 * end));
  top = above->getPositionY() - 4;
  bottom = below->getPositionY() + 5;
  left = x - size.width / 2 + kRim + (tailLeft ? kTail : 0);
  right = x + size.width / 2 - kRim - (tailLeft ? 0 : kTail);
  label->setAnchorPoint(0, 0.5f);
  label->setPosition(left, (under - over) / 2);
  row->addChild(label);
}
