#include "gamecenter/widgets/GCBalloon.h"

#include <algorithm>

#include "engine/graphics/Sprite.h"
#include "gamecenter/widgets/GCPage.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kTextWidth = 430, kTail = 14, kRim = 16;
constexpr float kLine = 40, kFreeLine = 26, kAboveButtons = 6;
}  // namespace

GCBalloon::GCBalloon(Node* row, const std::string& words, bool tailLeft, float x, Lines lines) {
  Label* label = PlayersText(words, kTextWidth);
  const float gap = lines == kAbove ? 0 : kAboveButtons;
  size.height = label->getContentSize().height + gap + 2 * kLine - (lines == kBoth ? 0 : kFreeLine);
  Sprite* parts[3];
  for (int i : {1, 2, 0}) {
    parts[i] = AddSprite(row, "gc_baloon_visitors_0" + std::to_string(i) + ".png", {x, 0});
    if (!parts[i]) return;
    parts[i]->setFlippedX(tailLeft != Node::mirrored());
  }
  auto [above, middle, below] = parts;
  size.width = middle->getContentSize().width;
  above->setPositionY((size.height - kLine) / 2);
  below->setPositionY((kLine - size.height) / 2);
  FitSprite(middle, size.width, std::max(1.0f, size.height - 2 * kLine));
  top = above->getPositionY() - 4;
  bottom = below->getPositionY() + 5;
  left = x - size.width / 2 + kRim + (tailLeft ? kTail : 0);
  right = x + size.width / 2 - kRim - (tailLeft ? 0 : kTail);
  label->setAnchorPoint(0, 0.5f);
  label->setPosition(left, gap / 2 + (lines == kBoth ? 0 : lines == kBelow ? kFreeLine / 2 : -kFreeLine / 2));
  row->addChild(label);
}
