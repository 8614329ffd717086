#include "gamecenter/widgets/GCBalloon.h"

#include "engine/graphics/Sprite.h"
#include "gamecenter/core/GCTextUtil.h"
#include "gamecenter/widgets/GCPage.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kLongest = 200;
constexpr float kTextWidth = 350, kFontSize = 15, kTail = 14, kRim = 16;
constexpr float kLines = 80;  // the height above and below the text
}  // namespace

float GCBalloon::heightOf(const std::string& words) {
  return Label::measure(cc_utf8_ellipsis(words, kLongest), kTextFont, kFontSize, kTextWidth).height + kLines;
}

GCBalloon::GCBalloon(Node* row, const std::string& words, bool tailLeft, float x)
    : text(cc_utf8_ellipsis(words, kLongest)) {
  Label* label = Label::create(text, kTextFont, kFontSize, {kTextWidth, 0});
  label->setTextColor(kGCBrown);
  const float height = label->getContentSize().height;
  Sprite* parts[3];
  for (int i = 0; i < 3; ++i) {
    parts[i] = AddSprite(row, "gc_baloon_visitors_0" + std::to_string(i) + ".png", {x, 0});
    if (!parts[i]) return;
    parts[i]->setFlippedX(tailLeft);
  }
  auto [above, middle, below] = parts;
  const float width = middle->getContentSize().width;
  FitSprite(middle, width, height);
  AlignBot(above, middle);
  AlignTop(below, middle);
  size = {width, height + kLines};
  top = above->getPositionY() - 4;
  bottom = below->getPositionY() + 3;
  left = x - width / 2 + kRim + (tailLeft ? kTail : 0);
  right = x + width / 2 - kRim - (tailLeft ? 0 : kTail);
  label->setPosition((left + right) / 2, 0);
  row->addChild(label);
}
