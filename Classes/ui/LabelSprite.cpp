#include "ui/LabelSprite.h"

#include <algorithm>
#include <cmath>

#include "core/MyUtil.h"
#include "engine/base/Utf8.h"

const char* const kTextFont = "client_fonts/NotoSans-Regular.ttf";
const char* const kCaptionFont = "client_fonts/NotoSans-Bold.ttf";

cFontDefinition* cFontDefinition::create() { return make<cFontDefinition>(); }

LabelTypeManager* LabelTypeManager::Instance() {
  static Ptr<LabelTypeManager> manager(new LabelTypeManager);
  return manager;
}

LabelTypeManager::LabelTypeManager() {
  struct Style {
    cFontDefinition** slot;
    int size;
    Color fill;
    float stroke = 0;
    float rotation = 0;
  };
  const Color white{255, 255, 255}, brown{68, 44, 23};
  const Style styles[] = {
      {&labelType0, 38, kInk},
      {&labelType1, 26, kInk},
      {&labelType2, 20, brown},
      {&labelType3, 13, white},
      {&labelType4, 13, white},
      {&labelType5, 35, white},
      {&labelType6, 35, brown},
      {&labelType7, 45, white, 2},
      {&labelType8, 105, white, 2},
      {&labelType9, 20, kInk, 0, -11.7f},
      {&labelType10, 38, {253, 232, 159}},
      {&labelType11, 18, kInk},
      {&labelType12, 13, kInk},
      {&labelType13, 13, white},
      {&labelType14, 18, kInk},
      {&labelType15, 15, white},
  };
  for (const Style& style : styles) {
    cFontDefinition* definition = cFontDefinition::create();
    definition->fontName = kCaptionFont;
    definition->fontSize = style.size;
    definition->fillColor = style.fill;
    definition->strokeEnabled = style.stroke > 0;
    definition->strokeSize = style.stroke;
    definition->rotation = style.rotation;
    addChild(definition);
    *style.slot = definition;
  }
}

namespace {

constexpr float kSmallest = 9;
constexpr float kRim = 5;  // space left and right of a text on a picture

float width(Label* label) { return label->getContentSize().width; }

// Counts a single line as no higher than a Latin one. Arabic and Korean lines have more space above and below
// the letters, and would otherwise be shrunk although the letters fit.
float writtenHeight(Label* label) {
  const float whole = label->getContentSize().height;
  if (label->getBox() != Size{} || label->getString().find('\n') != std::string::npos) return whole;
  return std::min(whole, Label::measure("x", label->getFontName(), label->getFontSize()).height);
}

}  // namespace

void fitLabel(Label* label, const Size& box) {
  const auto shrinkTo = [&](float size) { label->setFontSize(std::max(size, kSmallest)); };
  if (width(label) > box.width && label->getFontSize() > kSmallest)
    shrinkTo(label->getFontSize() * box.width / width(label));
  const auto sticksOut = [&] { return width(label) > box.width || writtenHeight(label) > box.height; };
  while (sticksOut() && label->getFontSize() > kSmallest) shrinkTo(label->getFontSize() - 0.5f);
}

void cutLabel(Label* label, const Size& box) {
  fitLabel(label, box);
  const std::string text = label->getString();
  const auto sticksOut = [&] { return width(label) > box.width || writtenHeight(label) > box.height; };
  for (size_t length = Utf8::length(text); length > 1 && sticksOut();) {
    length = length * 9 / 10;
    label->setString(MyUtil::Utf8Ellipse(text, static_cast<int>(length)));
  }
}

void balanceLines(Label* label) {
  auto height = [&](float wrap) {
    return Label::measure(label->getString(), label->getFontName(), label->getFontSize(), wrap).height;
  };
  const float wide = label->getBox().width, lines = height(wide);
  float narrow = wide / 2;
  for (float step = wide / 4; step > 4; step /= 2) narrow += height(narrow) > lines ? step : -step;
  while (height(narrow) > lines && narrow < wide) narrow += 4;
  label->setBox({std::min(narrow, wide), label->getBox().height});
}

LabelSprite* LabelSprite::finish(Ptr<LabelSprite> sprite, const std::string& text, const std::string& font,
                                 float fontSize, bool imageless, const Size& box, HAlign horizontal,
                                 VAlign vertical, cFontDefinition* style) {
  sprite->imageless_ = imageless;
  if (!sprite->setLabelTTF(text, font, fontSize, box, horizontal, vertical, style)) return nullptr;
  keepForFrame(sprite);
  return sprite;
}

LabelSprite* LabelSprite::create(const std::string& imageFile, const std::string& text,
                                 const std::string& font, float fontSize, bool imageless, const Size& box,
                                 HAlign horizontal, VAlign vertical) {
  Ptr<LabelSprite> sprite(new LabelSprite);
  if (!(imageless ? sprite->init() : sprite->initWithFile(imageFile))) return nullptr;
  return finish(sprite, text, font, fontSize, imageless, box, horizontal, vertical, nullptr);
}

LabelSprite* LabelSprite::createWithSpriteFrame(SpriteFrame* frame, const std::string& text,
                                                const std::string& font, float fontSize, bool imageless,
                                                const Size& box, HAlign horizontal, VAlign vertical) {
  Ptr<LabelSprite> sprite(new LabelSprite);
  if (!(imageless ? sprite->initWithFile("1pixel.png") : frame && sprite->initWithFrame(frame)))
    return nullptr;
  return finish(sprite, text, font, fontSize, imageless, box, horizontal, vertical, nullptr);
}

LabelSprite* LabelSprite::createWithSpriteFrame(SpriteFrame* frame, const std::string& text,
                                                cFontDefinition* style, bool imageless, const Size& box) {
  Ptr<LabelSprite> sprite(new LabelSprite);
  if (!(imageless ? sprite->init() : frame && sprite->initWithFrame(frame))) return nullptr;
  return finish(sprite, text, style->fontName, style->fontSize, imageless, box, style->horizontalAlignment,
                style->verticalAlignment, style);
}

LabelSprite* LabelSprite::createWithSpriteFrameName(const char* frame, const std::string& text,
                                                    const std::string& font, float fontSize, bool imageless,
                                                    const Size& box, HAlign horizontal, VAlign vertical) {
  SpriteFrame* found = imageless ? nullptr : SpriteFrameCache::instance().get(frame);
  return createWithSpriteFrame(found, text, font, fontSize, imageless, box, horizontal, vertical);
}

LabelSprite* LabelSprite::createWithSpriteFrameName(const char* frame, const std::string& text,
                                                    cFontDefinition* style, bool imageless, const Size& box) {
  SpriteFrame* found = imageless ? nullptr : SpriteFrameCache::instance().get(frame);
  return createWithSpriteFrame(found, text, style, imageless, box);
}

bool LabelSprite::setLabelTTF(const std::string& text, const std::string& font, float fontSize,
                              const Size& box, HAlign horizontal, VAlign vertical, cFontDefinition* style) {
  if (box.width != 0 && box.height != 0) box_ = box;
  if (imageless_) setContentSize(box_);
  label_ = Label::create(text, font, fontSize, {}, horizontal, vertical);
  if (!label_) return false;
  if (style) setDefinition(style);
  label_->setPosition(getContentSize().width / 2, getContentSize().height / 2);
  addChild(label_);
  regulateFontSize();
  return true;
}

void LabelSprite::regulateFontSize() {
  if (box_.width != 0 && box_.height != 0) {
    fitLabel(label_, box_);
  } else if (!imageless_) {
    const Size& picture = getContentSize();
    fitLabel(label_, {picture.width - 2 * std::min(kRim, picture.width / 10), picture.height});
  }
}

void LabelSprite::setDefinition(cFontDefinition* style) {
  label_->setFontSize(style->fontSize);
  label_->setTextColor(style->fillColor);
  setLabelRotation(style->rotation);
}

void LabelSprite::setLabelPosition(const Point& position) {
  if (position == Point{}) return;
  label_->setPosition(position);
  followLabel();
}

void LabelSprite::setLabelRotation(float degrees) {
  label_->setRotation(degrees);
  followLabel();
}

// In Arabic, mirrors a picture whose text is rotated or stands left or right of the picture's middle.
void LabelSprite::followLabel() {
  const float aside = label_->getPositionX() - getContentSize().width / 2;
  if (std::abs(aside) > 0.5f || label_->getRotation() != 0) setFlippedX(Node::mirrored());
}

void LabelSprite::enableShadow(const Size& offset, float opacity, float blur) {
  label_->enableShadow({0, 0, 0, static_cast<uint8_t>(opacity * 255)}, offset, static_cast<int>(blur));
}

void LabelSprite::enableStroke(const Color& color, float size) {
  label_->enableOutline(color, static_cast<int>(size));
}
